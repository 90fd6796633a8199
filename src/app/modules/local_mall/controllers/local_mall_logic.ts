import { when } from 'mobx';
import { nav } from '@/app/core/navigation/navigator';
import type { PayWay } from '@/app/core/payment/pay_ways';
import { showBottomLocation } from '@/app/core/widgets/bottom_location';
import { toast } from '@/app/core/widgets/toast';
import { LocationConstants } from '@/app/data/models/location_info_model';
import { AppLocationService } from '@/app/data/services/app_location_service';
import { mallTracker } from '../local_mall_behavior_tracker';
import { HomeServices } from './home_services';
import { MallAddresses } from './mall_addresses';
import { MallHome } from './mall_home';
import { StoreGroupBuyLogic } from './store_group_buy_logic';

/**
 * What the tab and the pages of the mall have in common, a file for each subject. It lives as long as the first of them,
 * which is the tab as a rule, and so ends with the sign-in. What belongs to one page only (a detail, a search, an order)
 * is that page's own controller.
 */
export class LocalMallLogic {
  readonly home = new MallHome();
  readonly homeServices = new HomeServices();
  readonly storeGroup = new StoreGroupBuyLogic();
  readonly addresses = new MallAddresses();
  /** How the last service was paid, or was going to be. */
  payWay: PayWay = 'balance';

  #stopWaiting = () => {};

  onInit() {
    mallTracker.start();
    // Until the phone is found, everything near is that of the default place.
    this.#stopWaiting = when(
      () => AppLocationService.to.hasFreshLocation && !AppLocationService.to.isLocating,
      () => this.showNearby(),
    );
  }

  onClose() {
    this.#stopWaiting();
  }

  /** Also where a list is still on its way: it would be about the place before. */
  private showNearby() {
    const { home, homeServices, storeGroup } = this;
    if (home.products.isOpened) home.products.refresh();
    for (const { products } of [homeServices, storeGroup]) if (products.isOpened) products.reload();
  }

  /** Lets the resident look at another place; everything shown by distance follows. */
  choosePlace = () => {
    mallTracker.recordClick('切换商圈定位');
    return showBottomLocation(AppLocationService.to.location, (place) => {
      AppLocationService.to.updateLocation(place);
      if (!LocationConstants.hasRealLocation(place)) toast('已使用默认位置');
      this.showNearby();
    });
  };

  /** Opens the search, among one kind of product or all. */
  goSearch = (mallType = '') => {
    if (!mallType) mallTracker.recordClick('点击商圈搜索框');
    return nav.push('/mall/search', { keyword: '', mallType });
  };
}
