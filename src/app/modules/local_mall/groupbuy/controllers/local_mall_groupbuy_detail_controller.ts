import type { Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { onReturn } from '@/app/core/navigation/on_return';
import { Failure } from '@/app/core/utils/failure';
import { JsonValue } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { dial, openOnMap } from '@/app/core/utils/outside_apps';
import type { GroupbuyDetailModel } from '@/app/data/models/groupbuy/groupbuy_detail';
import { getCommunityGroupbuyDetail } from '@/app/data/providers/community_groupbuy';
import { mallTracker } from '../../local_mall_behavior_tracker';

/** One product of a leader's group. */
export class LocalMallGroupbuyDetailController {
  readonly detail: Loaded<GroupbuyDetailModel>;

  constructor(private readonly entry: Entry<'/local-mall/groupbuy/detail'>) {
    const id = JsonValue.intValue(entry.args?.id);
    this.detail = new Loaded(async () => {
      const detail = id > 0 ? await getCommunityGroupbuyDetail(id) : undefined;
      if (!detail) throw new Failure('商品信息不存在');
      return detail;
    });
  }

  /** Reloads on return: the price or the stock may have changed, or the group may have ended. */
  onInit() {
    onReturn(this.entry, this.detail.refresh);
  }

  onBuyTap = () => {
    const { value } = this.detail;
    if (!value?.canJoinGroup) return;
    mallTracker.record('order', '立即参团', value);
    nav.push('/local-mall/groupbuy/confirm-order', value);
  };

  onOrderTap = () => {
    mallTracker.recordClick('查看团购订单');
    nav.push('/local-mall/groupbuy/order');
  };

  onPhoneTap = ({ id, phone }: GroupbuyDetailModel) => {
    if (phone) mallTracker.recordClick('联系团购商家', { id, name: phone });
    return dial(phone, '拨打电话失败');
  };

  onNavigateTap = ({ groupMasterId: id, latitude, longitude, siteName, address }: GroupbuyDetailModel) => {
    if (latitude && longitude) mallTracker.recordClick('导航到自提点', { id, name: address });
    return openOnMap({ latitude, longitude, name: siteName || address });
  };
}

/** A type of its own, because `Entry.put` would otherwise reuse the controller of a product page underneath. */
export class LocalMallGroupbuySkillDetailController extends LocalMallGroupbuyDetailController {}
