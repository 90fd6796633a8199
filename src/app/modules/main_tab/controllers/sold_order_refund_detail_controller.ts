import { makeAutoObservable } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { refreshOrdersIfLeft } from '@/app/core/navigation/open_lists';
import { finish } from '@/app/core/utils/finish';
import { once } from '@/app/core/utils/once';
import { dial } from '@/app/core/utils/outside_apps';
import { toast } from '@/app/core/widgets/toast';
import { orderStatuses } from '@/app/data/models/order/my_order';
import { agreeSecondhRefund } from '@/app/data/providers/secondh';
import { askAgreeRefund } from '../widgets/agree_refund_sheet';

const { cancelled, refunded } = orderStatuses.secondHand;

/** A buyer's request for a refund, which the seller can accept. */
export class SoldOrderRefundDetailController {
  readonly order;

  constructor(private readonly entry: Entry<'/mine/sold-orders/refund-detail'>) {
    this.order = entry.args.order;
    makeAutoObservable(this, { order: false }, { autoBind: true });
  }

  get isClosed() {
    return [cancelled, refunded].includes(this.order.orderStatus);
  }

  get amount() {
    return this.order.refundDue.toFixed(2);
  }

  contactBuyer() {
    return this.order.buyerPhone ? dial(this.order.buyerPhone) : toast('买家手机号为空');
  }

  agreeRefund = once(async () => {
    if (!(await askAgreeRefund(this.amount))) return;
    await finish(() => refreshOrdersIfLeft(agreeSecondhRefund(this.order)), '已同意退款');
    this.entry.close(true);
  });
}
