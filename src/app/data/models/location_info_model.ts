import { Failure } from '@/app/core/utils/failure';
import type { Json } from '@/app/core/utils/json_value';

type Texts = 'province' | 'city' | 'district' | 'street' | 'address' | 'poiName' | 'adCode';
type Fields = Pick<LocationInfoModel, Texts | 'id' | 'latitude' | 'longitude'>;

/** The name of the phone's place while the map service hasn't told a better one. Its address is bare coordinates then. */
export const unnamedPlace = '当前位置';

const unreadable = '地点数据格式不正确';

/** Some areas of the server write numbers as texts. What is no number would put the place somewhere else. */
function degrees(value: unknown): number {
  const read = Number(value ?? 0);
  if (Number.isNaN(read)) throw new Failure(unreadable);
  return read;
}

/** Area codes and house numbers may come as numbers. */
function text(value: unknown): string {
  if (!['string', 'number'].includes(typeof (value ?? ''))) throw new Failure(unreadable);
  return String(value ?? '');
}

/** A place: a point in GCJ-02, the datum of the map service, with its names. A changed place is a new record. */
export class LocationInfoModel {
  /** Given by the server to places that it has stored. */
  readonly id?: string;
  readonly latitude: number = 0;
  readonly longitude: number = 0;
  readonly province: string = '';
  readonly city: string = '';
  readonly district: string = '';
  readonly street: string = '';
  readonly address: string = '';
  /** The name of the shop, estate or sight there. */
  readonly poiName: string = '';
  /** The six digits of the district. */
  readonly adCode: string = '';

  constructor(fields: Partial<Fields> = {}) {
    Object.assign(this, fields);
  }

  static fromJson(json: Json): LocationInfoModel {
    return new LocationInfoModel({
      id: json.id === null || json.id === undefined ? undefined : String(json.id),
      latitude: degrees(json.latitude),
      longitude: degrees(json.longitude),
      province: text(json.province),
      city: text(json.city),
      district: text(json.district),
      street: text(json.street),
      address: text(json.address),
      poiName: text(json.poiName),
      adCode: text(json.adCode),
    });
  }

  /** What requests carry that hold a place among their own fields. */
  toLocationFieldsJson() {
    const { latitude, longitude, province, city, district, street, address, poiName, adCode } = this;
    return { latitude, longitude, province, city, district, street, address, poiName, adCode };
  }

  toJson() {
    return { id: this.id ?? null, ...this.toLocationFieldsJson() };
  }

  get isUnnamed(): boolean {
    return this.poiName === unnamedPlace;
  }

  /** The place in one line. */
  get fullAddress(): string {
    const { province, city, district, street, poiName, address } = this;
    return [province, city === province ? '' : city, district, street, poiName].join('') || address;
  }
}

type MaybePlace = LocationInfoModel | undefined;

/** Somebody who shares no place chooses the "none" place, known by its area code. */
export const LocationConstants = {
  get noneLocation() {
    return new LocationInfoModel({ adCode: 'none' });
  },
  isNoneLocation: (place: MaybePlace) => place?.adCode === 'none',
  /** The map service finds some places without knowing where they are: 0° N, 0° E is none of them. */
  hasRealLocation: (place: MaybePlace) => Boolean(place?.latitude && place.longitude),
};
