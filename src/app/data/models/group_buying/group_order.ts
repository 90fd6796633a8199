import { fenOf, yuanText } from '@/app/core/payment/money';
import { countRule, intRule, type Model, model, realRule, textRule } from '@/app/core/utils/readers';
import { pictureRule } from '../picture_address';

const text = textRule();
const filled = textRule({ pick: 'filled' });
const count = countRule();
const real = realRule();

/** What the resident bought with the estate. */
export const GroupOrder = model(
  {
    id: intRule()('id', 'orderId'),
    phone: text('phone'),
    code: text('groupCode'),
    count: count('orderNum', 'num'),
    state: count('state'),
    /** When it was ordered. */
    time: text('payTime'),
    paid: text('sumPrice'),
    orderPrice: real('orderPrice'),
    groupPrice: real('groupPrice'),
    goodsPrice: text('goodsPrice'),
    unitPrice: text('unitPrice'),
    title: (json) => filled('groupProductName', 'goodsInfo')(json) || '社区团购订单',
    image: (json) => pictureRule('url')(json) || pictureRule('firstImage', 'firstImg')(json),
    spec: (json) => text('specName')(json).replace(/\/$/, ''),
    about: text('intructions'),
    rules: text('buyIntructions'),
    leader: text('account'),
    leaderPhone: filled('account2', 'account'),
    isDelivered: (json) => text('deliveryType')(json) === '1',
    siteName: text('siteName'),
    address: filled('master_address', 'masterAddress'),
    latitude: real('lat', 'latitude'),
    longitude: real('lon', 'longitude'),
  },
  {
    get price(): string {
      return this.paid || yuanText(fenOf(this.orderPrice > 0 ? this.orderPrice : this.groupPrice));
    },
    get goodsTotal(): string {
      return this.goodsPrice || this.price;
    },
    get piecePrice(): string {
      const each = this.count > 0 ? Math.round(fenOf(this.goodsPrice) / this.count) : 0;
      return this.unitPrice || (each > 0 ? yuanText(each) : this.price);
    },
    /** Money can still come back by itself. */
    get canRefund(): boolean {
      return this.state === 2 || this.state === 3;
    },
  },
);
export type GroupOrder = Model<typeof GroupOrder>;

/** How many orders wait for something. */
export const GroupOrderCounts = model({
  unsent: count('noSendTotal'),
  underway: count('deliveryTotal'),
  waiting: count('noTakeTotal'),
});
export type GroupOrderCounts = Model<typeof GroupOrderCounts>;
