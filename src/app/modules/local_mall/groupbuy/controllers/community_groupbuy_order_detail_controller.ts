import type { Entry } from '@/app/core/navigation/entry';
import { followOrders, refreshOrdersIfLeft } from '@/app/core/navigation/open_lists';
import { ensureDone } from '@/app/core/utils/ensure_done';
import { Failure } from '@/app/core/utils/failure';
import { JsonValue } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { once } from '@/app/core/utils/once';
import { toast } from '@/app/core/widgets/toast';
import { type GroupbuyOrderModel, groupOrderStates } from '@/app/data/models/groupbuy/groupbuy_order';
import {
  applyCommunityGroupbuyRefund,
  getCommunityGroupbuyOrderDetail,
} from '@/app/data/providers/community_groupbuy';

/** One of the resident's group-buying orders. */
export class CommunityGroupbuyOrderDetailController {
  readonly order: Loaded<GroupbuyOrderModel>;

  constructor(private readonly entry: Entry<'/local-mall/groupbuy/order/detail'>) {
    const id = JsonValue.intValue(entry.args?.orderId);
    this.order = new Loaded(async () => {
      const order = id > 0 ? await getCommunityGroupbuyOrderDetail(id) : undefined;
      if (!order) throw new Failure('订单信息不存在');
      return order;
    });
  }

  onInit() {
    followOrders(this.entry, this.order.refresh);
  }

  applyRefund = once(async () => {
    const { value } = this.order;
    if (!value) return;
    const { returned, afterSales } = groupOrderStates;
    try {
      const refund = ensureDone(
        () => applyCommunityGroupbuyRefund(value.id),
        // Another new state doesn't prove the refund: the order may have been delivered or picked up meanwhile.
        async () => {
          const order = await getCommunityGroupbuyOrderDetail(value.id);
          return order !== undefined && [returned, afterSales].includes(order.state);
        },
      );
      await refreshOrdersIfLeft(refund);
      toast('申请退款成功');
    } finally {
      await this.order.refresh();
    }
  });
}
