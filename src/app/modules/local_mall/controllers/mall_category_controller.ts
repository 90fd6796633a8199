import { makeAutoObservable } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { PagedList } from '@/app/core/utils/paged_list';
import type { MallProduct } from '@/app/data/models/mall_product';
import { getLocalMallProducts } from '@/app/data/providers/local_mall';
import { AppLocationService } from '@/app/data/services/app_location_service';
import { LocalMallLogic } from './local_mall_logic';

/** The categories of the mall's tab, with the products of the chosen one. */
export class MallCategoryController {
  readonly channels;
  readonly products: PagedList<MallProduct>;
  id: Int64;
  sortType = '0';

  constructor(entry: Entry<'/mall/category'>) {
    this.id = entry.args?.id ?? 0;
    this.channels = entry.find(LocalMallLogic).home.channels;
    this.products = new PagedList(async (page) => {
      await this.channels.getOrLoad();
      const place = AppLocationService.to.currentLocation;
      return getLocalMallProducts({
        page,
        place,
        classId: String(this.chosen || ''),
        sortType: this.sortType,
      });
    });
    makeAutoObservable(this, {}, { autoBind: true });
  }

  get all() {
    return this.channels.value?.flat() ?? [];
  }

  get chosen(): Int64 {
    return this.id || (this.all[0]?.id ?? 0);
  }

  choose({ id }: { id: Int64 }) {
    this.id = id;
    return this.products.reload();
  }

  sort(sortType: string) {
    this.sortType = sortType;
    return this.products.reload();
  }
}
