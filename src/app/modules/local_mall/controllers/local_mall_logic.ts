import { reaction, when } from 'mobx';
import { nav } from '@/app/core/navigation/navigator';
import type { PayWay } from '@/app/core/payment/pay_ways';
import { showBottomLocation } from '@/app/core/widgets/bottom_location';
import { toast } from '@/app/core/widgets/toast';
import { LocationConstants, type LocationInfoModel } from '@/app/data/models/location_info_model';
import { AppLocationService } from '@/app/data/services/app_location_service';
import { mallTracker } from '../local_mall_behavior_tracker';
import { HomeServices } from './home_services';
import { MallAddresses } from './mall_addresses';
import { MallHome } from './mall_home';
import { StoreGroupBuyLogic } from './store_group_buy_logic';

/**
 * The state shared by the mall's tab and its pages, with a class for each subject. It belongs to the lowest of them
 * in the stack, usually the tab, and so lasts until the resident signs out. State that only one page needs (a detail,
 * a search, an order) is in that page's own controller.
 */
export class LocalMallLogic {
  readonly home = new MallHome();
  readonly homeServices = new HomeServices();
  readonly storeGroup = new StoreGroupBuyLogic(this.home.channels);
  readonly addresses = new MallAddresses();
  /** The payment method last chosen for a home service, preselected for the next one. */
  payWay: PayWay = 'balance';

  #stops: (() => void)[] = [];

  onInit() {
    this.#stops = [
      // Until the phone has been located, the lists show what is near the default place.
      when(
        () => AppLocationService.to.hasFreshLocation && !AppLocationService.to.isLocating,
        () => this.showNearby('renew'),
      ),
      // The resident may also choose a place on other tabs.
      reaction(
        () => AppLocationService.to.choices,
        () => this.showNearby('reload'),
      ),
    ];
  }

  onClose() {
    for (const stop of this.#stops) stop();
  }

  /**
   * Loads the lists for the current place, also those still loading: they were requested for the old one. `renew` leaves
   * residents where they are in a list.
   */
  private showNearby(how: 'reload' | 'renew') {
    const { home, homeServices, storeGroup } = this;
    if (home.products.isOpened) home.products.refresh();
    for (const { products } of [homeServices, storeGroup]) if (products.isOpened) products[how]();
  }

  /** Lets the resident choose another place, for which the lists then reload. */
  choosePlace = () => {
    mallTracker.recordClick('切换商圈定位');
    return this.askPlace();
  };

  /** The same for group buying, which counts the chosen place instead of the tap. */
  chooseGroupPlace = () =>
    this.askPlace(({ poiName: name }) => mallTracker.recordClick('切换商圈定位', { name }));

  private askPlace(onChosen?: (place: LocationInfoModel) => void) {
    return showBottomLocation(AppLocationService.to.location, (place) => {
      onChosen?.(place);
      AppLocationService.to.updateLocation(place);
      if (!LocationConstants.hasRealLocation(place)) toast('已使用默认位置');
    });
  }

  /** Opens the search, among one kind of product or all. */
  goSearch = (mallType = '') => {
    if (!mallType) mallTracker.recordClick('点击商圈搜索框');
    return nav.push('/mall/search', { keyword: '', mallType });
  };
}
