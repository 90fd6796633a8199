import { makeAutoObservable } from 'mobx';
import { bestEffort } from '@/app/core/utils/best_effort';
import { Failure } from '@/app/core/utils/failure';
import { Loaded } from '@/app/core/utils/loaded';
import { PagedList } from '@/app/core/utils/paged_list';
import type { LocalMallChannelModel } from '@/app/data/models/local_mall_api';
import type { MallProduct } from '@/app/data/models/mall_product';
import { getLocalMallCommonTypes, getLocalMallProducts } from '@/app/data/providers/local_mall';
import { AppLocationService } from '@/app/data/services/app_location_service';
import { withTimeout } from '@/platform/clock';
import { mallTracker } from '../local_mall_behavior_tracker';
import type { MallHome } from './mall_home';

/** The sort orders for products of shops, with the server's `sortType` for each. */
export const storeSorts = [
  { value: '0', label: '智能排序' },
  { value: '2', label: '销量优先' },
  { value: '1', label: '距离最近' },
  { value: '3', label: '好评优先' },
];

const isForShops = ({ classIds = '' }: LocalMallChannelModel) =>
  classIds.split(',').some((kind) => kind.trim() === '2');

/** 到店团购: products to be used at the shop, with their categories, filtered and sorted. */
export class StoreGroupBuyLogic {
  /** Categories with their subcategories. */
  readonly types = new Loaded(async () => {
    const own = await withTimeout(12_000, getLocalMallCommonTypes());
    // They may have loaded on the page of all categories, after this page had to do without them.
    if (own.length > 0) this.categories.value = own;
    return own;
  });
  /** What the page offers: `types` or, if there are none, the categories of the mall's tab that are for shops. */
  readonly categories: Loaded<LocalMallChannelModel[]>;
  category?: LocalMallChannelModel = undefined;
  sortType = '0';
  readonly products = new PagedList<MallProduct>((page) => {
    // A retry of the products also loads the categories, if these have failed.
    if (this.types.error) this.openCategories();
    return getLocalMallProducts({
      page,
      place: AppLocationService.to.currentLocation,
      mallType: '2',
      classId: this.category ? String(this.category.id) : '',
      sortType: this.sortType,
    });
  });

  constructor(channels: MallHome['channels']) {
    this.categories = new Loaded(async () => {
      const own = await this.types.renew();
      if (own?.length) return own;
      const [first = []] = (await bestEffort(channels.getOrLoad())) ?? [];
      const shared = first.filter(isForShops);
      if (shared.length === 0 && this.types.error) throw new Failure(this.types.error);
      return shared;
    });
    makeAutoObservable(this, {}, { autoBind: true });
  }

  /** Loads the categories, and asks again for own ones if the page had none the last time. */
  openCategories() {
    const { types, categories } = this;
    return types.value?.length ? categories.open() : categories.refresh();
  }

  /** Without a category, everything. */
  chooseCategory(category?: LocalMallChannelModel) {
    const level = category && (category.parentId > 0 ? '筛选二级分类' : '筛选一级分类');
    mallTracker.recordClick(
      level ?? '重置品类筛选',
      category,
      category && { parentId: category.parentId, classIds: category.classIds },
    );
    this.category = category;
    return this.products.reload();
  }

  selectStoreGroupSort(sortType: string) {
    if (sortType === this.sortType) return;
    mallTracker.recordClick('切换商品排序', {
      name: storeSorts.find(({ value }) => value === sortType)?.label,
    });
    this.sortType = sortType;
    return this.products.reload();
  }
}
