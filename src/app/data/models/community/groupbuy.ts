import { readYuan, yuanText } from '@/app/core/payment/money';
import { asMap, type Json } from '@/app/core/utils/json_value';
import { countRule, intRule, type Model, model, realRule, textRule } from '@/app/core/utils/readers';
import { picturesOf } from '../picture_address';

const text = textRule({ pick: 'filled' });
const id = intRule();
const count = countRule();
const real = realRule({ pick: 'nonZero' });

const usual = ['lowestPrice', 'lowestSecKillPrice', 'productPrice', 'productPriceNow'];
const onSale = ['lowestSecKillPrice', 'lowestPrice', 'productPrice'];

/** The first price that is one; of a range, such as "9.9-19.9", its lower end. */
const yuan = (json: Json) =>
  [...(count('isSeckill')(json) === 1 ? onSale : usual), 'salePriceRange', 'priceRange']
    .map((key) => readYuan(json[key]))
    .find((value) => value > 0) ?? 0;

const Fields = model(
  {
    id: id('id'),
    name: text('groupName', 'productName', 'groupProductName', 'goodsName'),
    yuan,
    /** Without the flash sale, where there is one. */
    usualYuan: (json: Json) => readYuan(json.lowestPrice) || readYuan(json.productPrice),
    displayImage: ({ firstImg, firstImage, imgList }: Json) =>
      [firstImg, firstImage, imgList].flatMap((value) => picturesOf(value))[0] ?? '',
    /** When it can be fetched, in the server's words. */
    arrivalDateStr: text('arrivalDateStr'),
    /** How many are left; 0 where nobody says. */
    remainNum: count('remainNum'),
    sales: count('sales', 'saleNum', 'orderNum'),
    score: real('score'),
    /** To its pickup point, where the server has measured it. */
    distance: real('distance'),
    latitude: real('lat'),
    longitude: real('lon'),
    displayStoreName: text('siteName', 'tenantName', 'supplierName'),
    displayLabel: text('goodsLabelDesc', 'deliveryTypeDesc', 'startTimeDesc'),
    isOnSale: (json: Json) => count('isSeckill')(json) === 1,
    endTime: text('endTime'),
  },
  {
    get displayPrice(): string {
      return yuanText(Math.round(this.yuan * 100));
    },
  },
);

/** Something that the estate buys together, as a card shows it. Lists put some of it into `detail`, some beside it. */
export const GroupbuyModel = {
  fromJson(json: Json) {
    const own = Object.entries(json).filter(([, value]) => value !== null);
    return Fields.fromJson({ ...asMap(json.detail), ...Object.fromEntries(own) });
  },
};
export type GroupbuyModel = Model<typeof Fields>;
