import { makeAutoObservable } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { PagedList } from '@/app/core/utils/paged_list';
import type { MallProduct } from '@/app/data/models/mall_product';
import { getLocalMallProducts } from '@/app/data/providers/local_mall';
import { AppLocationService } from '@/app/data/services/app_location_service';
import { LocalMallLogic } from './local_mall_logic';

/** What shops sell of the kinds within one category. */
export class CommonSecondTypeController {
  readonly products: PagedList<MallProduct>;
  sortType = '0';
  private readonly types;
  private readonly firstTypeId: Int64;
  private secondTypeId: Int64;

  constructor(entry: Entry<'/mall/common-second-type'>) {
    const { firstTypeId = 0, secondTypeId = 0, mallType = '2' } = entry.args ?? {};
    this.types = entry.find(LocalMallLogic).storeGroup.types;
    this.firstTypeId = firstTypeId;
    this.secondTypeId = secondTypeId;
    this.products = new PagedList(async (page) => {
      await this.types.open();
      if (!this.chosen) return { rows: [] };
      const place = AppLocationService.to.currentLocation;
      const { sortType } = this;
      return getLocalMallProducts({ page, place, classId: String(this.chosen), mallType, sortType });
    });
    makeAutoObservable<this, 'types'>(this, { products: false, types: false }, { autoBind: true });
  }

  get kinds() {
    return this.types.value?.find(({ id }) => id === this.firstTypeId)?.children ?? [];
  }

  get chosen(): Int64 {
    const { kinds, secondTypeId } = this;
    const isKnown = kinds.length === 0 || kinds.some(({ id }) => id === secondTypeId);
    return isKnown && secondTypeId > 0 ? secondTypeId : (kinds[0]?.id ?? 0);
  }

  choose({ id }: { id: Int64 }) {
    this.secondTypeId = id;
    return this.products.reload();
  }

  sort(sortType: string) {
    this.sortType = sortType;
    return this.products.reload();
  }
}
