import { isMap, type Json } from '@/app/core/utils/json_value';
import { readJson, realRule, textRule } from '@/app/core/utils/readers';
import { AddressModel } from '../address_model';

const filled = textRule({ pick: 'filled', trim: true, nullText: true });
const nonZero = realRule({ pick: 'nonZero' });

// Orders between residents contain other records, and a field may be in the order or in any of them.

/** Returns the record under the first key that has one, else an empty record. */
export const firstMap = (json: Json, ...keys: string[]): Json =>
  keys.map((key) => json[key]).find(isMap) ?? {};

/** Returns the first text under one of the keys, searching one record after the other. */
export const firstText = (maps: Json[], ...keys: string[]): string =>
  maps.map(filled(...keys)).find(Boolean) ?? '';

/** The same for numbers other than 0. */
export const firstNumber = (maps: Json[], ...keys: string[]): number =>
  maps.map(nonZero(...keys)).find(Boolean) ?? 0;

/** The second-hand item in an order. */
export const itemOf = (order: Json): Json =>
  firstMap(
    order,
    'secondHandItem',
    'secondHandItemVo',
    'item',
    'itemInfo',
    'goods',
    'goodsInfo',
    'product',
    'productInfo',
  );

/**
 * The buyer's address, if they have one. Orders also contain it when the buyer collects the item. `locationInfo` is
 * dropped, because reading it throws on a malformed place, and then the seller's whole list of orders would fail.
 */
export function receiverOf({ shippingAddress }: Json): AddressModel | undefined {
  const address = typeof shippingAddress === 'string' ? readJson(shippingAddress) : shippingAddress;
  return isMap(address) && address.address
    ? AddressModel.fromJson({ ...address, locationInfo: null })
    : undefined;
}

/** Keys under which orders and items have their pictures. */
export const pictureKeys = ['coverUrl', 'cover', 'image', 'picture', 'images', 'imageUrls', 'pics'];
