import { readYuan, yuanText } from '@/app/core/payment/money';
import { asMap, type Json } from '@/app/core/utils/json_value';
import { countRule, intRule, realRule, textRule } from '@/app/core/utils/readers';
import { formatDistance, formatSold, type MallProduct, mallProduct } from '../mall_product';
import { pictureRule } from '../picture_address';

const text = textRule({ pick: 'filled', trim: true });
const id = intRule();
const count = countRule();
const picture = pictureRule('firstImg');

/** Reads a group-buy product from the results of a keyword search. */
export const FoundGroupbuyModel = {
  fromJson(json: Json): MallProduct {
    const detail = asMap(json.detail);
    const prices = [detail.productPriceNow, detail.secKillPrice, json.productPriceNow, json.price];
    const yuan = prices.map(readYuan).find((price) => price > 0) ?? 0;
    const before = readYuan(json.price);
    return mallProduct({
      kind: 'group',
      productId: id('id')(json),
      tenantId: id('tenantId')(detail),
      title: text('productName')(detail) || text('productName')(json) || '团购商品',
      subtitle: text('tenantName')(detail),
      image: picture(detail) || picture(json),
      price: `¥${yuanText(Math.round(yuan * 100))}`,
      oldPrice: before > yuan ? yuanText(Math.round(before * 100)) : '',
      soldText: formatSold(count('sales')(json)),
      distanceText: formatDistance(Math.round(realRule()('distance')(json))),
      label: '社区团购',
    });
  },
};
