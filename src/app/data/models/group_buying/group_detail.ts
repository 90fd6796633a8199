import { readYuan, yuanText } from '@/app/core/payment/money';
import { asMap, asMaps, type Json } from '@/app/core/utils/json_value';
import {
  countRule,
  intRule,
  listOf,
  type Model,
  model,
  type Reader,
  realRule,
  textRule,
} from '@/app/core/utils/readers';
import { picturesOf } from '../picture_address';

const text = textRule();
const id = intRule();
const count = countRule();
const real = realRule();

/** One form of the product: "红/颜色/L/尺寸/" is what was chosen in each group, and the group. */
export const GroupSku = model({
  name: text('name'),
  price: (json: Json) => readYuan(json.price),
  salePrice: (json: Json) => readYuan(json.salePrice),
  flashPrice: (json: Json) => readYuan(json.secKillPrice),
  stock: count('stock'),
  left: count('remainNum'),
});
export type GroupSku = Model<typeof GroupSku>;

/** A group of options, such as 颜色. */
export interface OptionGroup {
  name: string;
  options: string[];
}

const nameOf = textRule({ pick: 'present' });
const optionGroups = (value: unknown): OptionGroup[] =>
  asMaps(value)
    .map((group) => ({
      name: nameOf('parentName', 'name')(group),
      options: asMaps(group.skuList).map(nameOf('skuName', 'name')),
    }))
    .filter(({ options }) => options.length > 0);

const goodsOf = (json: Json): Json[] => {
  const list = asMaps(json.goodsList);
  return list.length > 0 ? list : [asMap(json.groupSupplierGoods)];
};
const fromGoods =
  <T>(read: Reader<T>): Reader<T> =>
  (json) =>
    read(goodsOf(json)[0] ?? {});

const filled = textRule({ pick: 'filled' });
/** The leader's own record says what the product leaves out. */
const orLeader =
  (own: string, leaders = own): Reader<string> =>
  (json) =>
    filled(own)(json) || filled(leaders)(asMap(json.groupMaster));

/** A price or a range of prices, each with two decimals. */
const priceText = (range: unknown, yuan: number): string =>
  String(range ?? '')
    .split('-')
    .map((part) => yuanText(Math.round((readYuan(part) || yuan) * 100)))
    .join('-');

/** One product of a leader's group. */
export const GroupDetail = model(
  {
    id: id('id'),
    masterId: id('groupMasterId'),
    code: text('groupCode'),
    name: filled('groupName'),
    yuan: real('productPrice'),
    phone: orLeader('phone'),
    masterName: orLeader('masterName', 'memberName'),
    siteName: orLeader('siteName'),
    address: orLeader('address'),
    latitude: (json: Json) => real('lat')(json) || real('lat')(asMap(json.groupMaster)),
    longitude: (json: Json) => real('lon')(json) || real('lon')(asMap(json.groupMaster)),
    started: text('createTime'),
    ends: text('endTime'),
    /** When it can be fetched, in the server's words. */
    arrival: filled('arrivalDateStr', 'arriveTime'),
    about: text('intructions'),
    rules: text('buyIntructions'),
    /** 1 can be joined, 2 waits for the goods, 3 for the buyers, all else is over. */
    state: count('state'),
    joined: count('bulkNum'),
    deliveryText: filled('deliveryTypeDesc'),
    deliveries: (json: Json) =>
      asMaps(json.deliveryTypeList).map((type) => ({
        code: String(count('code')(type)),
        name: text('name')(type),
      })),
    isFlash: (json: Json) => count('isSeckill')(json) === 1,
    prices: (json: Json) =>
      count('isSeckill')(json) === 1
        ? (json.seckillPriceRange ?? json.lowestSecKillPrice)
        : json.salePriceRange || json.lowestPrice,
    oldYuan: (json: Json) => readYuan(goodsOf(json)[0]?.crossPrice ?? goodsOf(json)[0]?.priceRange),
    sold: count('sales', 'saleNum'),
    /** In kilometres, as the server measured it. */
    kilometres: (json: Json) => real('totalDistance')(json) || real('distance')(json),
    left: count('remainNum'),
    flashYuan: (json: Json) => readYuan(json.lowestSecKillPrice),
    pictures: (json: Json) => {
      const all = [json.imgList, json.firstImg];
      for (const goods of goodsOf(json)) all.push(goods.firstImage, goods.goodImg, goods.imageList);
      return [...new Set(all.flatMap(picturesOf))];
    },
    optionGroups: fromGoods((goods) => optionGroups(goods.skuSettingDTOList)),
    skus: fromGoods(listOf('skuParamDTOList', GroupSku)),
  },
  {
    get title(): string {
      return this.name || '团购商品';
    },
    get price(): string {
      return priceText(this.prices, this.yuan);
    },
    get canJoin(): boolean {
      return this.state === 1;
    },
    get isOver(): boolean {
      return ![1, 2, 3].includes(this.state);
    },
    get stand(): string {
      return { 1: '立即跟团', 2: '待发货', 3: '待取货' }[this.state] ?? '团购已结束';
    },
  },
);
export type GroupDetail = Model<typeof GroupDetail>;
