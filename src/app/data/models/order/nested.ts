import { isMap, type Json } from '@/app/core/utils/json_value';
import { readJson, realRule, textRule } from '@/app/core/utils/readers';
import { AddressModel } from '../address_model';

const filled = textRule({ pick: 'filled', trim: true, nullText: true });
const nonZero = realRule({ pick: 'nonZero' });

// Orders between residents come with records in them, and the server isn't sure which of them holds what.

/** The first of the keys that holds a record. */
export const firstMap = (json: Json, ...keys: string[]): Json =>
  keys.map((key) => json[key]).find(isMap) ?? {};

/** The first record that has a text under one of the keys wins. */
export const first = (maps: Json[], ...keys: string[]): string =>
  maps.map(filled(...keys)).find(Boolean) ?? '';

/** The same for numbers other than 0. */
export const firstNumber = (maps: Json[], ...keys: string[]): number =>
  maps.map(nonZero(...keys)).find(Boolean) ?? 0;

/** The used thing that an order is about. */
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
 * Where the buyer of a used thing wants it sent, unless they come for it. Without the point on the map: a buyer's phone may
 * have sent one that can't be read, and the seller's orders must not go with it.
 */
export function receiverOf({ shippingAddress }: Json): AddressModel | undefined {
  const address = typeof shippingAddress === 'string' ? readJson(shippingAddress) : shippingAddress;
  return isMap(address) && address.address
    ? AddressModel.fromJson({ ...address, locationInfo: null })
    : undefined;
}

/** Where orders and things have their picture. */
export const pictureKeys = ['coverUrl', 'cover', 'image', 'picture', 'images', 'imageUrls', 'pics'];
