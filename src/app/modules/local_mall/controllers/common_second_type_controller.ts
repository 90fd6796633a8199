import type { Entry } from '@/app/core/navigation/entry';
import type { MallProduct } from '@/app/data/models/mall_product';
import { getLocalMallProducts } from '@/app/data/providers/local_mall';
import { AppLocationService } from '@/app/data/services/app_location_service';
import { KindList } from './kind_list';
import { LocalMallLogic } from './local_mall_logic';

/** The subcategories of one category, with the products that shops sell. */
export class CommonSecondTypeController {
  readonly list: KindList<MallProduct>;

  constructor(entry: Entry<'/mall/common-second-type'>) {
    const { mallType = '2', ...within } = entry.args ?? {};
    const { categories } = entry.find(LocalMallLogic).storeGroup;
    this.list = new KindList(categories, within, ({ classId, ...asked }) => {
      const place = AppLocationService.to.currentLocation;
      return getLocalMallProducts({ ...asked, place, classId: String(classId), mallType });
    });
  }
}
