import type { Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { JsonValue } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import type { GroupbuyModel } from '@/app/data/models/groupbuy/groupbuy';
import type { LocalMallChannelModel } from '@/app/data/models/local_mall_api';
import {
  getCommunityGroupbuyCateList,
  getCommunityGroupbuyList,
} from '@/app/data/providers/community_groupbuy';
import { AppLocationService } from '@/app/data/services/app_location_service';
import { KindList } from '../../controllers/kind_list';
import { mallTracker } from '../../local_mall_behavior_tracker';
import { LocalMallGroupbuyIndexController } from './local_mall_groupbuy_index_controller';

export const groupCategorySorts = [
  { value: '0', label: '智能排序' },
  { value: '1', label: '距离优先' },
  { value: '2', label: '好评优先' },
  { value: '3', label: '销量优先' },
  { value: '4', label: '低价优先' },
];

/** All categories of group buying, or the products of one. */
export class LocalMallGroupbuyCategoryController {
  readonly isAllMode: boolean;
  readonly className: string;
  readonly categories: Loaded<LocalMallChannelModel[]>;
  readonly list: KindList<GroupbuyModel>;

  constructor(entry: Entry<'/local-mall/groupbuy/category'>) {
    const { mode, className, ...ids } = entry.args ?? {};
    // The assistant may leave ids empty, or send them as texts. Then "0" also stands for none.
    const firstTypeId = JsonValue.intValue(ids.firstTypeId || ids.classId);
    const secondTypeId = JsonValue.intValue(ids.secondTypeId);
    this.isAllMode = mode === 'all' || !(firstTypeId > 0 || secondTypeId > 0);
    this.className = className || (this.isAllMode ? '全部分类' : '分类');
    this.categories =
      entry.maybe(LocalMallGroupbuyIndexController)?.categories ?? new Loaded(getCommunityGroupbuyCateList);
    const within = { firstTypeId, secondTypeId };
    this.list = new KindList(this.categories, within, ({ page, classId, sortType }) => {
      const place = AppLocationService.to.currentLocation;
      return getCommunityGroupbuyList({ page, place, classId, sortType: Number(sortType) });
    });
  }

  onOverviewCategoryTap = (parent: LocalMallChannelModel, { id, name }: LocalMallChannelModel) => {
    mallTracker.recordClick('查看团购分类', { id, name });
    nav.push('/local-mall/groupbuy/category', {
      firstTypeId: parent.id,
      secondTypeId: id,
      className: name,
    });
  };

  onChildCategoryTap = (kind: LocalMallChannelModel) => {
    if (kind.id === this.list.chosen) return;
    mallTracker.recordClick('筛选团购子分类', kind);
    this.list.choose(kind);
  };

  onSortTap = (value: string) => {
    if (value === this.list.sortType) return;
    const name = groupCategorySorts.find((one) => one.value === value)?.label;
    mallTracker.recordClick('切换分类排序', { id: value, name });
    this.list.sort(value);
  };
}
