import { decimalText } from '@/app/core/utils/common';
import { isMap, type Json } from '@/app/core/utils/json_value';
import { countRule, intRule, type Model, model, realRule, textRule } from '@/app/core/utils/readers';
import { LocationInfoModel } from './location_info_model';

const text = textRule();
const filled = textRule({ pick: 'filled' });
const count = countRule();
const degrees = realRule();
const titles: Record<number, string> = { 1: '先生', 2: '女士' };

/** One of a resident's delivery addresses. */
export const AddressModel = model(
  {
    /** 0 until it was saved. */
    id: intRule()('id'),
    userId: intRule()('userId'),
    name: filled('name', 'nikename'),
    phone: filled('phone', 'tel'),
    sex: count('sex'),
    /** The address of the place chosen on the map. */
    address: text('address', 'memberAddress'),
    /** What the resident typed: building, unit, room. */
    houseCode: text('houseCode', 'house_code'),
    locationInfo: ({ locationInfo }: Json) =>
      isMap(locationInfo) ? LocationInfoModel.fromJson(locationInfo) : undefined,
    province: text('province'),
    city: text('city'),
    district: text('district'),
    street: text('street'),
    poiName: text('poiName'),
    latitude: degrees('latitude'),
    longitude: degrees('longitude'),
    isDefault: (json: Json) =>
      json.isDefault === true || count('hasDefault')(json) === 1 || count('default1')(json) === 1,
  },
  {
    get who(): string {
      return this.name ? `${this.name}${titles[this.sex] ?? ''}` : '联系人';
    },
    toLocationInfoModel(): LocationInfoModel {
      const { latitude, longitude, province, city, district, street, address, poiName } = this;
      return new LocationInfoModel({
        latitude,
        longitude,
        province,
        city,
        district,
        street,
        address,
        poiName,
      });
    },
    /** The address for visitors and parcels: `address` with `houseCode`, or else the names of the area. */
    get doorText(): string {
      const { address, houseCode, province, city, district, street, poiName } = this;
      const join = (...parts: string[]) => parts.filter((part) => part.trim()).join('');
      return join(address, houseCode) || join(province, city, district, street, poiName);
    },
    /** The full address from the province to `houseCode`, as the mall shows it. */
    get fullAddress(): string {
      const { houseCode } = this;
      const place = this.locationInfo?.fullAddress || this.toLocationInfoModel().fullAddress;
      return place.includes(houseCode) ? place : `${place}${houseCode}`;
    },
  },
);
export type AddressModel = Model<typeof AddressModel>;

/** The record as the server expects it, with several fields under two names. */
export function addressJson(one: AddressModel): Json {
  const { id, userId, name, phone, sex, houseCode, address, province, city, district, street, poiName } = one;
  const default1 = one.isDefault ? 1 : 0;
  return {
    id,
    name,
    phone,
    sex,
    houseCode,
    locationInfo: one.locationInfo?.toJson() ?? null,
    userId,
    nikename: name,
    tel: phone,
    province,
    city,
    district,
    street,
    poiName,
    latitude: decimalText(one.latitude),
    longitude: decimalText(one.longitude),
    address,
    default1,
    hasDefault: default1,
  };
}
