import { compareStructural, makeAutoObservable, reaction } from 'mobx';
import { nav } from '@/app/core/navigation/navigator';
import { Loaded } from '@/app/core/utils/loaded';
import { PagedList } from '@/app/core/utils/paged_list';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { msgSnackbar } from '@/app/core/widgets/msg_snackbar';
import type { GroupbuyModel } from '@/app/data/models/groupbuy/groupbuy';
import {
  getCommunityGroupbuyCateList,
  getCommunityGroupbuyList,
} from '@/app/data/providers/community_groupbuy';
import { AppLocationService } from '@/app/data/services/app_location_service';
import { mallTracker } from '../../local_mall_behavior_tracker';

const place = () => AppLocationService.to.currentLocation;

/** The group-buying page that the square opens: featured products, then all products by category. */
export class CommunityGroupbuyHomeController {
  readonly searchController = new TextController();
  readonly featuredItems = new Loaded(
    async () => (await getCommunityGroupbuyList({ page: 1, size: 5, place: place() })).rows,
  );
  private readonly categories = new Loaded(getCommunityGroupbuyCateList);
  /** The index of the chosen category in `kinds`. */
  selectedIndex = 0;
  readonly goodsItems = new PagedList<GroupbuyModel>(
    (page) => {
      // A retry of the products also loads the other parts, if these have failed.
      if (page === 1) for (const part of [this.featuredItems, this.categories]) part.open();
      return getCommunityGroupbuyList({ page, place: place(), classId: this.kinds[this.selectedIndex]?.id });
    },
    { end: 'shortPage' },
  );
  #stops: (() => void)[] = [];

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  onInit() {
    this.featuredItems.open();
    this.categories.open();
    this.#stops = [
      reaction(() => [place().latitude, place().longitude], this.refreshData, { equals: compareStructural }),
      // The page leaves out parts that failed to load, so only this message tells the resident.
      reaction(
        () => [this.categories, this.featuredItems].some(({ value, error }) => value === undefined && error),
        (isMissing) => isMissing && msgSnackbar('社区团购加载失败'),
      ),
    ];
    AppLocationService.to.ensureLocation({ requestPermission: false });
  }

  onClose() {
    for (const stop of this.#stops) stop();
  }

  get kinds() {
    const named = (this.categories.value ?? []).filter(({ name }) => name.trim());
    return [{ id: 0, name: '爆款推荐' }, ...named];
  }

  onTabChanged(kind: number) {
    // Another tap on a category without products, as after a failure, looks for them again.
    const { items, isLoading } = this.goodsItems;
    if (kind === this.selectedIndex && (items.length > 0 || isLoading)) return;
    mallTracker.recordClick('切换团购分类', { id: kind, name: this.kinds[kind]?.name });
    this.selectedIndex = kind;
    return this.goodsItems.reload();
  }

  /** Products near another place begin with the first category, at the top. */
  startOver() {
    this.selectedIndex = 0;
    return this.goodsItems.reload();
  }

  refreshData() {
    return Promise.all([this.categories.refresh(), this.featuredItems.refresh(), this.goodsItems.renew()]);
  }

  onSearchTap() {
    nav.push('/mall/search', { keyword: this.searchController.text.trim(), mallType: '1' });
  }
}
