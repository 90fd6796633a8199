import { makeAutoObservable, observableRef, reaction } from 'mobx';
import { AmapLocationService } from '@/app/core/libs/amap_location';
import { Debounce } from '@/app/core/utils/debounce';
import { LocationUtils } from '@/app/core/utils/location_utils';
import { LocationConstants, type LocationInfoModel } from '@/app/data/models/location_info_model';
import { AppLocationService } from '@/app/data/services/app_location_service';
import { TextController } from './element/text_controller';
import { requestLocationOrOpenSettings, showLocationPermissionDialog } from './permission_dialog';

const { isNoneLocation, noneLocation } = LocationConstants;

/** Compares with a tolerance, because the last digits that the map service returns for a place vary. */
const isSamePlace = (a: LocationInfoModel, b?: LocationInfoModel) =>
  b !== undefined &&
  isNoneLocation(a) === isNoneLocation(b) &&
  Math.abs(a.latitude - b.latitude) < 1e-6 &&
  Math.abs(a.longitude - b.longitude) < 1e-6;

/** The state and the actions of the sheet that `showBottomLocation` opens. */
export class PlacePicker {
  readonly keyword = new TextController();
  selected?: LocationInfoModel;
  /** The phone's location, once it is known. */
  phone?: LocationInfoModel = undefined;
  isLocating = false;
  isLoading = false;
  error = '';

  private found?: LocationInfoModel[] = undefined;
  #searches = 0;
  private readonly typing = new Debounce(1000);
  readonly #unfollow: () => void;

  constructor(
    private given?: LocationInfoModel,
    readonly isNeeded = false,
  ) {
    this.selected = given;
    makeAutoObservable<this, 'found'>(
      this,
      { selected: observableRef, phone: observableRef, found: observableRef },
      { autoBind: true },
    );
    this.#unfollow = reaction(() => this.keyword.text, this.onTyped);
  }

  /** The results of a search. Without a search: 不展示位置 unless `isNeeded`, the phone's location and the `given` place. */
  get places(): LocationInfoModel[] {
    if (this.found) return this.found;
    const { phone, given, isNeeded } = this;
    const places = isNeeded ? [] : [noneLocation];
    for (const place of [phone, given])
      if (place && !places.some((other) => isSamePlace(other, place))) places.push(place);
    return places;
  }

  get isSearching() {
    return this.found !== undefined || this.isLoading || this.error !== '';
  }

  isSelected(place: LocationInfoModel) {
    return isSamePlace(place, this.selected);
  }

  nameOf(place: LocationInfoModel): string {
    if (isNoneLocation(place)) return '不展示位置';
    const name = place.poiName || place.city;
    if (!isSamePlace(place, this.phone)) return name;
    return name && !place.isUnnamed ? `当前位置（${name}）` : '当前位置';
  }

  /** The resident's own city, where a search begins; empty if it isn't known. */
  private get city(): string {
    return this.phone?.city || AppLocationService.to.knownLocation?.city || '';
  }

  /** Streets and estates in other cities may have the same names, so their full address is shown. */
  addressOf(place: LocationInfoModel): string {
    return place.city === this.city ? place.address : place.postalAddress;
  }

  async onOpen() {
    if (await showLocationPermissionDialog()) await this.locate();
  }

  /** Called when the resident taps 获取当前位置. */
  async onLocateTap() {
    if ((await LocationUtils.hasLocationPermission()) || (await requestLocationOrOpenSettings()))
      await this.locate({ showPermissionMessage: true });
  }

  search() {
    this.typing.cancel();
    if (this.keyword.text.trim()) this.load(this.keyword.text.trim());
    else this.showDefault();
  }

  dispose() {
    this.typing.cancel();
    this.#unfollow();
  }

  private onTyped() {
    // Discards the response to an earlier keyword, which must not replace newer results.
    this.#searches += 1;
    this.typing.cancel();
    if (this.keyword.text.trim()) this.typing.call(this.search);
    else this.showDefault();
  }

  private showDefault() {
    this.#searches += 1;
    this.found = undefined;
    this.isLoading = false;
    this.error = '';
  }

  private async load(words: string) {
    const search = ++this.#searches;
    this.isLoading = true;
    this.error = '';
    const { code, info, pois } = await AmapLocationService.searchCityFirst(words, 20, this.city);
    if (search !== this.#searches) return;
    this.isLoading = false;
    if (code === 1) this.found = pois;
    else this.error = info;
  }

  private async locate({ showPermissionMessage = false } = {}) {
    this.isLocating = true;
    // Couriers and nurses go there, and the place that the phone remembers may be kilometres away.
    const options = { forceRefresh: this.isNeeded, requestPermission: false, showPermissionMessage };
    const phone = await AppLocationService.to.locatePhone(options);
    // `given` may be the phone's own place, measured some metres away. It isn't offered twice.
    if (phone?.poiName && phone.poiName === this.given?.poiName && phone.address === this.given.address)
      this.given = this.selected = phone;
    // Nobody can deliver to bare coordinates. The next tap on 获取当前位置 asks for the address again.
    this.phone = this.isNeeded && phone?.isUnnamed ? undefined : phone;
    this.isLocating = false;
  }
}
