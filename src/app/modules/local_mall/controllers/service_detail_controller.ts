import { makeAutoObservable, observableRef } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { Failure } from '@/app/core/utils/failure';
import { Loaded } from '@/app/core/utils/loaded';
import { dial } from '@/app/core/utils/outside_apps';
import { PagedList } from '@/app/core/utils/paged_list';
import { toastMissing } from '@/app/core/utils/toast_missing';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { toast } from '@/app/core/widgets/toast';
import type { HomeServiceCommentModel, HomeServiceSpecModel } from '@/app/data/models/home_service_models';
import type { MallProduct } from '@/app/data/models/mall_product';
import { getHomeServiceCommentList, getHomeServiceDetail } from '@/app/data/providers/home_service';
import { AppLocationService } from '@/app/data/services/app_location_service';
import { mallTracker } from '../local_mall_behavior_tracker';
import { showServiceTimeSheet } from '../widgets/service_time_sheet';
import { storeTabs } from './store_detail_controller';

/** The time and the remark for a home service. Kept when the resident goes back from the order to the service. */
export class Visit {
  time?: Date = undefined;
  readonly remark = new TextController();

  constructor() {
    makeAutoObservable(this, { time: observableRef });
  }
}

/** A home service as one person offers it, and what the resident has chosen. */
export class ServiceDetailController {
  readonly product: MallProduct;
  readonly detail;
  readonly reviews: PagedList<HomeServiceCommentModel>;
  /** One of the `reviewKinds`. */
  reviewType = 1;
  specIndex = 0;
  readonly visit = new Visit();

  constructor(entry: Entry<'/mall/service-detail'>) {
    const { product, actionType, actionId } = entry.args;
    this.product = product;
    this.detail = new Loaded(() => {
      const { employeeId, serProductId } = product;
      if (!employeeId || !serProductId) throw new Failure('暂无服务数据');
      return getHomeServiceDetail(employeeId, serProductId, AppLocationService.to.currentLocation, {
        type: actionType || product.actionType,
        activityId: actionId || product.actionId,
      });
    });
    this.reviews = new PagedList(async (page) => {
      const { employeesId, serProductId } = await this.detail.getOrLoad();
      if (!employeesId) return { rows: [] };
      return getHomeServiceCommentList(employeesId, serProductId, { type: this.reviewType, page });
    });
    makeAutoObservable(this, {}, { autoBind: true });
  }

  get spec(): HomeServiceSpecModel | undefined {
    return this.detail.value?.specList[this.specIndex];
  }

  chooseSpec(index: number) {
    this.specIndex = index;
  }

  selectHomeServiceCommentType(type: number) {
    this.reviewType = type;
    return this.reviews.reload();
  }

  async chooseTime() {
    const time = await showServiceTimeSheet(this.detail.value?.workTimeList ?? []);
    if (time) this.visit.time = time;
  }

  goStoreDetail = () => this.openStore();
  goStoreReviews = () => this.openStore(storeTabs.reviews);

  private openStore(tab?: number) {
    const tenantId = this.detail.value?.tenantId || this.product.tenantId;
    if (!tenantId) return toastMissing(this.detail, '店铺信息');
    mallTracker.recordClick('查看服务商家', { id: tenantId, name: this.detail.value?.tenantName });
    nav.push('/mall/store-detail', { tenantId, tab });
  }

  callHomeServiceMerchant() {
    const { value } = this.detail;
    mallTracker.recordClick('联系商家', { name: value?.phone });
    return value ? dial(value.phone) : toastMissing(this.detail, '服务详情');
  }

  goConfirmOrder() {
    mallTracker.recordClick('立即预约');
    const { product, spec, visit } = this;
    const detail = this.detail.value;
    if (!detail) toastMissing(this.detail, '服务详情');
    else if (!spec) toast('请选择服务规格');
    else nav.push('/mall/confirm-order', { product, detail, spec, visit, renew: this.detail.renew });
  }
}
