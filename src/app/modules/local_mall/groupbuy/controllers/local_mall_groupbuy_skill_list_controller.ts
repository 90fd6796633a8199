import { makeAutoObservable } from 'mobx';
import type { Int64 } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { PagedList } from '@/app/core/utils/paged_list';
import type { GroupbuyModel } from '@/app/data/models/groupbuy/groupbuy';
import type { LocalMallChannelModel } from '@/app/data/models/local_mall_api';
import {
  getCommunityGroupbuySkillCateList,
  getCommunityGroupbuySkillList,
} from '@/app/data/providers/community_groupbuy';
import { AppLocationService } from '@/app/data/services/app_location_service';
import { mallTracker } from '../../local_mall_behavior_tracker';

export const flashSorts = [
  { value: 0, label: '默认排序' },
  { value: 1, label: '距离优先' },
  { value: 2, label: '销量优先' },
];

const everything: LocalMallChannelModel = { id: 0, name: '全部', image: '', parentId: 0, children: [] };

/** The flash sales (秒杀) of the group leaders nearby. */
export class LocalMallGroupbuySkillListController {
  private readonly found = new Loaded(getCommunityGroupbuySkillCateList);
  classId: Int64 = 0;
  sort = 0;
  readonly products = new PagedList<GroupbuyModel>(
    (page) => {
      // With the products, so that a retry of these also loads the categories if they have failed.
      this.found.open();
      return getCommunityGroupbuySkillList({
        page,
        size: 10,
        place: AppLocationService.to.currentLocation,
        sortType: this.sort,
        classId: this.classId,
      });
    },
    { end: 'shortPage' },
  );

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  get categories() {
    return [everything, ...(this.found.value ?? [])];
  }

  onCategoryTap(category: LocalMallChannelModel) {
    if (category.id === this.classId) return;
    mallTracker.recordClick('筛选秒杀分类', category);
    this.classId = category.id;
    return this.products.reload();
  }

  selectSort(sort: number) {
    if (sort === this.sort) return;
    mallTracker.recordClick('切换秒杀排序', { id: sort });
    this.sort = sort;
    return this.products.reload();
  }

  async refreshData() {
    await Promise.all([this.found.refresh(), this.products.refresh()]);
    if (this.categories.some(({ id }) => id === this.classId)) return;
    // The sales of the chosen category have ended.
    this.classId = everything.id;
    await this.products.reload();
  }
}
