import { Failure } from '@/app/core/utils/failure';
import type { Int64 } from '@/app/core/utils/json_value';
import type { Listing } from '../listing';

/** What a listing hands to the page that orders it. All prices are in yuan. */
export interface OrderBuyModel {
  /** 2 a used thing, 3 an odd job. */
  buyType: 2 | 3;
  /** With shipping. */
  totalPrice: number;
  shippingStr: string;
  shippingPrice: number;
  goods: {
    id: Int64;
    /** Whose it is. */
    userId: Int64;
    productName: string;
    productImage: string;
    price: number;
    originalPrice: number;
    quantity: 1;
  };
}

export function orderOf(listing: Listing): OrderBuyModel {
  const { kind, price, shipping, shippingFee, originalPrice } = listing;
  const isJob = kind === 'job';
  // Neither is ever taken for free.
  if (!price) throw new Failure('价格信息有误，请先联系卖家');
  if (shippingFee === undefined) throw new Failure('运费信息有误，请先联系卖家');
  return {
    buyType: isJob ? 3 : 2,
    totalPrice: (Math.round(price * 100) + Math.round(shippingFee * 100)) / 100,
    shippingStr: isJob ? '' : (shipping.split(':')[0] ?? ''),
    shippingPrice: shippingFee,
    goods: {
      id: listing.id,
      userId: listing.seller.userId,
      productName: listing.title,
      productImage: listing.pictures[0] ?? '',
      price,
      originalPrice,
      quantity: 1,
    },
  };
}
