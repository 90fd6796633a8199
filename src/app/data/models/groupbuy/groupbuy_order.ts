import { fenOf, yuanText } from '@/app/core/payment/money';
import { countRule, intRule, type Model, model, realRule, textRule } from '@/app/core/utils/readers';
import type { PaymentStatus } from '@/app/data/models/payment_result';
import { pictureRule } from '../picture_address';

const text = textRule();
const filled = textRule({ pick: 'filled' });
const count = countRule();
const real = realRule();

/** Values of an order's `state`. */
export const groupOrderStates = {
  unpaid: 1,
  paid: 2,
  shipped: 3,
  arrived: 4,
  pickedUp: 5,
  returned: 6,
  failed: 7,
  afterSales: 8,
  appealed: 9,
};
const { unpaid, paid, shipped, returned, failed } = groupOrderStates;

/** One of the resident's group-buy orders. */
export const GroupbuyOrderModel = model(
  {
    id: intRule()('id', 'orderId'),
    productId: intRule()('groupProductId'),
    phone: text('phone'),
    groupCode: text('groupCode'),
    orderNum: count('orderNum', 'num'),
    state: count('state'),
    /** The time of the order, not of its payment. */
    payTime: text('payTime'),
    sumPrice: text('sumPrice'),
    orderPrice: real('orderPrice'),
    groupPrice: real('groupPrice'),
    goodsPrice: text('goodsPrice'),
    unitPrice: text('unitPrice'),
    displayTitle: (json) => filled('groupProductName', 'goodsInfo')(json) || '社区团购订单',
    displayImage: (json) => pictureRule('url')(json) || pictureRule('firstImage', 'firstImg')(json),
    specName: (json) => text('specName')(json).replace(/\/$/, ''),
    intructions: text('intructions'),
    buyIntructions: text('buyIntructions'),
    account: text('account'),
    leaderPhone: filled('account2', 'account'),
    isDelivered: (json) => text('deliveryType')(json) === '1',
    siteName: text('siteName'),
    masterAddress: filled('master_address', 'masterAddress'),
    latitude: real('lat', 'latitude'),
    longitude: real('lon', 'longitude'),
  },
  {
    get displayPrice(): string {
      return this.sumPrice || yuanText(fenOf(this.orderPrice > 0 ? this.orderPrice : this.groupPrice));
    },
    get goodsPriceValue(): string {
      return this.goodsPrice || this.displayPrice;
    },
    get unitPriceValue(): string {
      const each = this.orderNum > 0 ? Math.round(fenOf(this.goodsPrice) / this.orderNum) : 0;
      return this.unitPrice || (each > 0 ? yuanText(each) : this.displayPrice);
    },
    get paymentStatus(): PaymentStatus {
      if (this.state === unpaid) return 'unpaid';
      return this.state === returned || this.state === failed ? 'cancelled' : 'paid';
    },
    /** A refund can be requested until the goods arrive. */
    get canRefund(): boolean {
      return this.state === paid || this.state === shipped;
    },
  },
);
export type GroupbuyOrderModel = Model<typeof GroupbuyOrderModel>;

/** How many orders wait to be sent, are on their way, or are ready for pickup. */
export const CommunityGroupbuyOrderAttentionModel = model({
  noSendTotal: count('noSendTotal'),
  deliveryTotal: count('deliveryTotal'),
  noTakeTotal: count('noTakeTotal'),
});
export type CommunityGroupbuyOrderAttentionModel = Model<typeof CommunityGroupbuyOrderAttentionModel>;
