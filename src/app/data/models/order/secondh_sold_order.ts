import { fenOf } from '@/app/core/payment/money';
import type { Json } from '@/app/core/utils/json_value';
import { countRule, intRule, type Model, model } from '@/app/core/utils/readers';
import { picturesOf } from '../picture_address';
import { firstMap, firstNumber, firstText, itemOf, pictureKeys, receiverOf } from './nested';

const id = intRule({ pick: 'readable' });

const buyerOf = (json: Json) => firstMap(json, 'buyerUser', 'buyerInfo', 'buyer', 'userInfo', 'user');
const refundOf = (json: Json) =>
  firstMap(json, 'refund', 'refundInfo', 'refundOrder', 'refundRecord', 'afterSale', 'afterSaleInfo');

const refund =
  (...keys: string[]) =>
  (json: Json) =>
    firstText([json, refundOf(json)], ...keys);

/** An order of a second-hand item, as its seller sees it. Money is in yuan. */
export const SecondhSoldOrderModel = model(
  {
    id: id('id', 'orderId'),
    orderNo: (json: Json) => firstText([json], 'orderNo', 'orderNum', 'orderCode', 'orderSn'),
    orderStatus: countRule({ pick: 'readable' })('orderStatus', 'status'),
    itemId: (json: Json) =>
      id('itemId', 'secondHandItemId', 'goodsId')(json) || id('itemId', 'id')(itemOf(json)),
    title: (json: Json) =>
      firstText([json], 'title', 'itemTitle', 'goodsName') ||
      firstText([itemOf(json)], 'title', 'name', 'goodsName'),
    /** The seller's price. An order's `originalPrice` comes last: it is what the item cost when it was new. */
    price: (json: Json) =>
      firstNumber([itemOf(json)], 'price', 'salePrice') ||
      firstNumber([json], 'price', 'amount') ||
      (fenOf(firstNumber([json], 'finalPrice')) - fenOf(firstNumber([json], 'expressPrice'))) / 100 ||
      firstNumber([json], 'originalPrice'),
    /** What the buyer pays. */
    finalPrice: (json: Json) => firstNumber([json], 'finalPrice'),
    /** Shipping cost, on top of the price. */
    expressPrice: (json: Json) => firstNumber([json], 'expressPrice'),
    cover: (json: Json) =>
      [json, itemOf(json)].flatMap((one) => pictureKeys.flatMap((key) => picturesOf(one[key])))[0] ?? '',
    buyerName: (json: Json) =>
      firstText([buyerOf(json)], 'nickName', 'userName', 'name') ||
      firstText([json], 'buyerName', 'userName', 'nickName'),
    buyerAvatar: (json: Json) =>
      firstText([buyerOf(json)], 'avatar', 'headImg', 'headUrl') ||
      firstText([json], 'buyerAvatar', 'avatar'),
    buyerPhone: (json: Json) =>
      firstText([buyerOf(json)], 'phonenumber', 'phone', 'mobile') ||
      firstText([json], 'buyerPhone', 'phonenumber', 'phone'),
    /** Otherwise the buyer comes for it. */
    isMailed: (json: Json) =>
      firstNumber([itemOf(json), json], 'tradeMode') === 1 || firstNumber([json], 'expressPrice') > 0,
    receiver: receiverOf,
    /** True once the seller has described the shipment in `sellerRemark`. */
    isShipped: (json: Json) => firstText([json], 'sellerRemark') !== '',
    refundReason: refund('returnContent', 'refundReason', 'refundContent', 'reason', 'refundDesc'),
    refundAmount: (json: Json) =>
      firstNumber(
        [json, refundOf(json)],
        'returnPrice',
        'refundMoney',
        'refundAmount',
        'refundPrice',
        'refundFee',
      ),
    returnTime: refund('returnTime'),
    refundAgreeTime: refund('refundAgreeTime', 'agreeRefundTime', 'refundSuccessTime', 'finishTime'),
  },
  {
    matches(word: string): boolean {
      return [this.title, this.buyerName, this.orderNo].some((text) => text.includes(word));
    },
    get due(): number {
      return this.finalPrice > 0 ? this.finalPrice : this.price;
    },
    /** "30.0" or "12.5"; "12.34" where there are fen. */
    get dueText(): string {
      return this.due.toFixed(2).replace(/0$/, '');
    },
    /** What the seller agrees to give back. */
    get refundDue(): number {
      return this.refundAmount > 0 ? this.refundAmount : this.finalPrice;
    },
  },
);
export type SecondhSoldOrderModel = Model<typeof SecondhSoldOrderModel>;
