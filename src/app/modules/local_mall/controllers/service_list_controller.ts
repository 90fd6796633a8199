import { makeAutoObservable, observableRef } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { type Int64, JsonValue } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { PagedList } from '@/app/core/utils/paged_list';
import type { MallProduct } from '@/app/data/models/mall_product';
import { getHomeServiceSecondCategoryType } from '@/app/data/providers/home_service';
import { getLocalMallProducts } from '@/app/data/providers/local_mall';
import { AppLocationService } from '@/app/data/services/app_location_service';

const sorts = [
  { value: '0', label: '智能排序' },
  { value: '1', label: '距离优先' },
  { value: '2', label: '好评优先' },
  { value: '3', label: '销量优先' },
  { value: '4', label: '低价优先' },
];

/** The home services of one category, which can be filtered by subcategory and shop, and sorted. */
export class ServiceListController {
  readonly sorts = sorts;
  readonly title: string;
  readonly kinds;
  readonly products: PagedList<MallProduct>;
  kindId: Int64;
  sortType = '0';
  tenantId = '';
  tenants: { value: string; label: string }[] = [];

  constructor({ args = {} }: Entry<'/mall/service-list'>) {
    this.title = args.title ?? '上门服务';
    // The assistant may pass ids as texts.
    const firstCategoryId = JsonValue.intValue(args.firstCategoryId);
    const secondCategoryId = JsonValue.intValue(args.secondCategoryId);
    this.kindId = secondCategoryId > 0 ? secondCategoryId : firstCategoryId;
    this.kinds = new Loaded(async () => {
      const kinds = firstCategoryId ? await getHomeServiceSecondCategoryType(firstCategoryId) : [];
      const [first] = kinds;
      if (first && !kinds.some(({ id }) => id === this.kindId)) this.kindId = first.id;
      return kinds;
    });
    this.products = new PagedList(this.fetch);
    makeAutoObservable(this, { tenants: observableRef }, { autoBind: true });
  }

  private fetch = async (page: number) => {
    // Loading the subcategories may change `kindId`.
    await this.kinds.getOrLoad();
    const { kindId, sortType, tenantId } = this;
    // The page was opened with a title only.
    if (!kindId) return { rows: [] };
    const place = AppLocationService.to.currentLocation;
    const answer = await getLocalMallProducts({
      page,
      place,
      mallType: '3',
      classId: String(kindId),
      sortType,
      tenantId,
    });
    // Ignore a late response for another subcategory.
    if (page === 1 && !tenantId && kindId === this.kindId) this.findTenants(answer.rows);
    return answer;
  };

  private findTenants(products: MallProduct[]) {
    const shops = new Map(
      products
        .filter(({ tenantId, shopName }) => tenantId && shopName)
        .map(({ tenantId, shopName }) => [String(tenantId), shopName]),
    );
    this.tenants = [{ value: '', label: '全部' }, ...[...shops].map(([value, label]) => ({ value, label }))];
  }

  selectHomeServiceSecondCategory({ id }: { id: Int64 }) {
    this.kindId = id;
    this.tenantId = '';
    return this.products.reload();
  }

  updateHomeServiceListSort(sortType: string) {
    this.sortType = sortType;
    return this.products.reload();
  }

  updateHomeServiceListTenant(tenantId: string) {
    this.tenantId = tenantId;
    return this.products.reload();
  }
}
