import { Failure } from '@/app/core/utils/failure';
import type { Json } from '@/app/core/utils/json_value';

type Texts = 'province' | 'city' | 'district' | 'street' | 'address' | 'poiName' | 'adCode';
type Fields = Pick<LocationInfoModel, Texts | 'id' | 'latitude' | 'longitude'>;

/** `poiName` of the phone's location when the map service found no name. `address` then contains only coordinates. */
export const unnamedPlace = '当前位置';

const unreadable = '地点数据格式不正确';

/** Reads a coordinate, which some areas of the server send as text. Throws if unreadable: 0 would be a wrong place. */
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

/** A place: a point in GCJ-02, the map service's coordinate system, with its names. Immutable. */
export class LocationInfoModel {
  /** Only places stored by the server have one. */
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
  /** Six-digit code of the district. */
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

  /** The fields without `id`, for requests that contain a place among their own fields. */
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

  /** `address` for parcels and visitors. Places found by a search only have their street there, such as "海滨中路". */
  get postalAddress(): string {
    const { province, city, district, address, poiName } = this;
    if (!address || address.includes(city)) return address || this.fullAddress;
    // Some of these addresses begin with the district or end with the estate.
    const names = new Set([province, city, district, address, poiName]);
    return [...names].filter((name) => name === address || !address.includes(name)).join('');
  }
}

type MaybePlace = LocationInfoModel | undefined;

/** `noneLocation` stands for "share no location". It is recognised by its `adCode`. */
export const LocationConstants = {
  get noneLocation() {
    return new LocationInfoModel({ adCode: 'none' });
  },
  isNoneLocation: (place: MaybePlace) => place?.adCode === 'none',
  /** False at 0° N, 0° E: the map service returns some places without coordinates. */
  hasRealLocation: (place: MaybePlace) => Boolean(place?.latitude && place.longitude),
};
