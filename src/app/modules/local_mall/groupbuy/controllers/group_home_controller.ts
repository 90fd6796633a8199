import { compareStructural, makeAutoObservable, reaction } from 'mobx';
import { nav } from '@/app/core/navigation/navigator';
import { Loaded } from '@/app/core/utils/loaded';
import { PagedList } from '@/app/core/utils/paged_list';
import { TextController } from '@/app/core/widgets/element/text_controller';
import type { GroupProduct } from '@/app/data/models/group_buying/group_product';
import { getGroupCategories, getGroupProducts } from '@/app/data/providers/group_buying';
import { AppLocationService } from '@/app/data/services/app_location_service';
import { mallTracker } from '../../local_mall_behavior_tracker';

const place = () => AppLocationService.to.currentLocation;

/** What the square leads to: the best of what is bought together, then everything by kind. */
export class GroupHomeController {
  readonly keyword = new TextController();
  readonly best = new Loaded(async () => (await getGroupProducts({ page: 1, size: 5, place: place() })).rows);
  private readonly categories = new Loaded(getGroupCategories);
  /** Its place among the words. */
  kind = 0;
  readonly products = new PagedList<GroupProduct>(
    (page) => getGroupProducts({ page, place: place(), classId: this.kinds[this.kind]?.id }),
    { end: 'shortPage' },
  );
  private stop = () => {};

  constructor() {
    makeAutoObservable<this, 'categories' | 'stop'>(
      this,
      { keyword: false, best: false, categories: false, products: false, stop: false },
      { autoBind: true },
    );
  }

  onInit() {
    this.best.open();
    this.categories.open();
    this.stop = reaction(() => [place().latitude, place().longitude], this.refresh, {
      equals: compareStructural,
    });
    AppLocationService.to.ensureLocation({ requestPermission: false });
  }

  onClose() {
    this.stop();
  }

  get kinds() {
    const named = (this.categories.value ?? []).filter(({ name }) => name.trim());
    return [{ id: 0, name: '爆款推荐' }, ...named];
  }

  choose(kind: number) {
    if (kind === this.kind) return;
    mallTracker.recordClick('切换团购分类', { id: kind, name: this.kinds[kind]?.name });
    this.kind = kind;
    return this.products.reload();
  }

  refresh() {
    return Promise.all([this.categories.refresh(), this.best.refresh(), this.products.refresh()]);
  }

  search() {
    nav.push('/mall/search', { keyword: this.keyword.text.trim(), mallType: '1' });
  }
}
