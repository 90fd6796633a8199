import { makeAutoObservable, when } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { type Int64, JsonValue } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { PagedList, type PageOfRows } from '@/app/core/utils/paged_list';
import type {
  HomeServiceCommentModel,
  HomeServiceShopTechnicianModel,
} from '@/app/data/models/home_service_models';
import type { MallProduct } from '@/app/data/models/mall_product';
import {
  getHomeServiceShopCommentList,
  getHomeServiceShopInfo,
  getHomeServiceShopServiceList,
  getHomeServiceShopServiceTypes,
  getHomeServiceShopTechnicians,
} from '@/app/data/providers/home_service';
import { AppLocationService } from '@/app/data/services/app_location_service';

export const storeTabs = { technicians: 0, services: 1, reviews: 2, licences: 3 };

/** A shop whose people come to the resident's home. */
export class StoreDetailController {
  readonly shop;
  readonly types;
  readonly technicians: PagedList<HomeServiceShopTechnicianModel>;
  readonly services: PagedList<MallProduct>;
  readonly reviews: PagedList<HomeServiceCommentModel>;
  /** One of `storeTabs`. */
  homeServiceShopTab;
  /** 0 for all. */
  typeId: Int64 = 0;
  /** One of the `reviewKinds`. */
  reviewType = 1;

  constructor(entry: Entry<'/mall/store-detail'>) {
    const tenantId = JsonValue.intValue(entry.args.tenantId);
    this.homeServiceShopTab = entry.args.tab ?? storeTabs.technicians;
    const here = () => AppLocationService.to.currentLocation;
    this.shop = new Loaded(() => getHomeServiceShopInfo(tenantId));
    this.types = new Loaded(() => getHomeServiceShopServiceTypes(tenantId));
    const list = <T>(fetch: (page: number) => Promise<PageOfRows<T>>) =>
      new PagedList((page) => {
        // A retry of a list also loads the shop and its types, if these have failed.
        this.shop.open();
        this.types.open();
        return fetch(page);
      });
    this.technicians = list((page) => getHomeServiceShopTechnicians(tenantId, here(), page));
    this.services = list((page) => getHomeServiceShopServiceList(tenantId, this.typeId, here(), page));
    this.reviews = list((page) => getHomeServiceShopCommentList(tenantId, { type: this.reviewType, page }));
    makeAutoObservable(this, {}, { autoBind: true });
  }

  onInit() {
    this.technicians.open();
    // A shop without technicians begins with its services, also if that is only known after a retry.
    when(
      () => this.technicians.isEmpty && this.homeServiceShopTab === storeTabs.technicians,
      () => this.chooseTab(storeTabs.services),
    );
  }

  chooseTab(tab: number) {
    this.homeServiceShopTab = tab;
  }

  selectHomeServiceShopServiceType(id: Int64) {
    this.typeId = id;
    return this.services.reload();
  }

  selectHomeServiceShopCommentType(type: number) {
    this.reviewType = type;
    return this.reviews.reload();
  }

  refresh() {
    const lists = [this.technicians, this.services, this.reviews];
    return Promise.all([
      this.shop.refresh(),
      this.types.refresh(),
      lists[this.homeServiceShopTab]?.refresh(),
    ]);
  }
}
