import { makeAutoObservable, observableRef } from 'mobx';
import { AmapLocationService, coordinateText } from '@/app/core/libs/amap_location';
import type { Entry } from '@/app/core/navigation/entry';
import type { MapPoint } from '@/app/core/utils/map_projection';
import { once } from '@/app/core/utils/once';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { toast } from '@/app/core/widgets/toast';
import { LocationConstants, type LocationInfoModel } from '@/app/data/models/location_info_model';
import { AppLocationService } from '@/app/data/services/app_location_service';

export interface ChosenPlace extends MapPoint {
  name: string;
  address: string;
}

export const placeName = ({ poiName, street, address, fullAddress }: LocationInfoModel) =>
  poiName || street || address || fullAddress;
export const placeAddress = ({ address, province, city, district, street }: LocationInfoModel) =>
  address || province + (city === province ? '' : city) + district + street;

const keyOf = (place: LocationInfoModel) =>
  [placeName(place), placeAddress(place), coordinateText(place)].join('|');

/** Picks a place on a map: the one at its centre, or another from the list of places nearby. */
export class AroundHelpLocationPickerController {
  readonly keyword = new TextController();
  center: MapPoint;
  places: LocationInfoModel[] = [];
  selected?: LocationInfoModel = undefined;
  isLoading = true;
  /** Why the map service has sent no places. */
  error = '';
  #city = '';
  #request = 0;

  constructor(private readonly entry: Entry<'/periphery/map/picker'>) {
    this.center = this.given ?? AppLocationService.defaultLocation;
    makeAutoObservable(
      this,
      { center: observableRef, places: observableRef, selected: observableRef },
      { autoBind: true },
    );
  }

  /** Answers of the assistant open the page without a point. */
  private get given(): MapPoint | undefined {
    const { args } = this.entry;
    return args?.latitude && args.longitude ? args : undefined;
  }

  onInit() {
    if (this.given) this.lookAt(this.given);
    else this.goTo(AppLocationService.to.ensureCurrentLocation({ showPermissionMessage: true }));
  }

  /** Goes to where the phone is now, even if the resident has chosen another place for the app. */
  locateMe() {
    const phone = AppLocationService.to.locatePhone({ forceRefresh: true, showPermissionMessage: true });
    return this.goTo(phone.then((place) => place ?? AppLocationService.to.currentLocation));
  }

  private async goTo(located: Promise<MapPoint>) {
    const request = this.startLoading();
    const place = await located;
    if (request === this.#request) await this.lookAt(place);
  }

  /** Clears the old places at once, so that none can be confirmed meanwhile. */
  private startLoading() {
    this.places = [];
    this.selected = undefined;
    this.isLoading = true;
    return ++this.#request;
  }

  /** Centres the map and loads the places there. */
  async lookAt(point: MapPoint) {
    const request = this.startLoading();
    this.center = point;
    const at = coordinateText(point);
    const [here, around] = await Promise.all([
      AmapLocationService.reverseGeocode(at),
      AmapLocationService.searchAround(at),
    ]);
    if (request === this.#request) this.show([here.pois, ...(around.pois ?? [])], around.info);
  }

  /** Leaves out places without coordinates: a request there would have no position. */
  private show(found: (LocationInfoModel | undefined)[], error = '') {
    const { hasRealLocation } = LocationConstants;
    const places = found.flatMap((place) =>
      place && hasRealLocation(place) && placeAddress(place) ? [place] : [],
    );
    const keys = places.map(keyOf);
    // Of equal places, the first one stays.
    this.places = places.filter((place, i) => keys.indexOf(keyOf(place)) === i);
    this.selected = this.places[0];
    this.#city = this.selected?.city ?? this.#city;
    this.isLoading = false;
    this.error = error;
  }

  selectLocation(place: LocationInfoModel) {
    this.selected = place;
    this.center = place;
    if (place.poiName) this.keyword.text = place.poiName;
  }

  search = once(async () => {
    const words = this.keyword.text.trim();
    if (!words) return toast('请输入搜索内容');
    const request = ++this.#request;
    const { pois, info } = await AmapLocationService.searchPoi(words, 20, { city: this.#city });
    if (request !== this.#request) return;
    if (!pois) {
      // Places that were still loading when the search began are no longer awaited.
      this.isLoading = false;
      this.error = info || '搜索失败';
      return toast(this.error);
    }
    this.show(pois);
    if (this.selected) this.center = this.selected;
    else toast('暂无相关位置');
  });

  confirm() {
    const { selected } = this;
    if (!selected) return toast('请选择地址');
    const { latitude, longitude } = selected;
    this.entry.close({ name: placeName(selected), address: placeAddress(selected), latitude, longitude });
  }
}
