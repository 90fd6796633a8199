import { asMap, type Int64, isMap, type Json } from '@/app/core/utils/json_value';
import { countRule, intRule, realRule, textRule } from '@/app/core/utils/readers';
import { pictureRule, picturesRule } from './picture_address';

/** A product or service, as the mall's cards show it and its pages pass it on. */
export interface MallProduct {
  /** Key in lists that mix kinds: "mall-12". */
  id: string;
  /** A shop's product, a service at home, or a group-buy product. */
  kind: 'mall' | 'ser' | 'group';
  productId: Int64;
  title: string;
  subtitle: string;
  /** As it is shown: "¥12.50", "90元/2小时". */
  price: string;
  oldPrice: string;
  tenantId: Int64;
  shopName: string;
  /** The person who provides the service. */
  providerName: string;
  soldText: string;
  /** "评分4.8" or "好评95%". */
  ratingText: string;
  distanceText: string;
  label: string;
  image: string;
  /** For services, the id of one person's offer, not of the person. `serProductId` is the service itself. */
  employeeId: Int64;
  serProductId: Int64;
  /** The sale that the product is part of, if any. */
  actionType: string;
  actionId: string;
  content: string;
}

const nothing: Omit<MallProduct, 'id'> = {
  kind: 'mall',
  productId: 0,
  title: '',
  subtitle: '',
  price: '',
  oldPrice: '',
  tenantId: 0,
  shopName: '',
  providerName: '',
  soldText: '',
  ratingText: '',
  distanceText: '',
  label: '',
  image: '',
  employeeId: 0,
  serProductId: 0,
  actionType: '',
  actionId: '',
  content: '',
};

/** Makes a product from its known fields; the others are empty. */
export const mallProduct = (known: Partial<MallProduct>): MallProduct => ({
  id: `${known.kind ?? 'mall'}-${known.productId ?? 0}`,
  ...nothing,
  ...known,
});

const text = textRule({ pick: 'filled' });
const id = intRule();
const count = countRule();
const real = realRule();

/** What cards show for a shop without a name. */
export const unnamedShop = '澄屿坊店铺';

/** "¥9.90"; prices with a sign keep theirs. */
export const withSign = (price: string) => (price === '' || /^[¥￥]/.test(price) ? price : `¥${price}`);

export function formatDistance(metres: number): string {
  if (metres <= 0) return '';
  return metres < 1000 ? `${metres}m` : `${(metres / 1000).toFixed(1)}km`;
}

export const formatSold = (sold: number) =>
  `已售${sold < 10_000 ? Math.trunc(sold) : `${(sold / 10_000).toFixed(1)}万`}件`;

export const formatRating = (score: number) => (score ? `评分${score.toFixed(1)}` : '好评95%');

const labels = { mall: '到店团购', ser: '上门服务', group: '社区团购' };

/** Group-buy products don't always say that they are some, but have fields that no others have. */
function kindOf(item: Json, detail: Json): MallProduct['kind'] {
  const type = text('type')(item);
  const mallType = count('mallType')(item) || count('mallType')(detail);
  const hasPickup = text('siteName')(detail) !== '' && text('salePriceRange')(detail) !== '';
  if (type === 'group' || mallType === 1 || text('groupName')(detail) || hasPickup) return 'group';
  return type === 'ser' ? 'ser' : 'mall';
}

/** Reads an item of the server's product lists, which mix all kinds. */
function readMallProduct(json: unknown, unnamed = '同城商圈商品'): MallProduct {
  const item = asMap(json);
  const detail: Json = isMap(item.detail) ? item.detail : item;
  const kind = kindOf(item, detail);

  const productId = id('id')(detail) || id('id')(item);
  const serProductId = id('serProductId')(detail) || id('id')(detail);
  const tenantName = text('tenantName')(detail);
  const providerName = text('serName', 'employeesName')(detail);
  const own = {
    mall: {
      title: text('productName', 'serProductName')(detail),
      subtitle: tenantName,
      price: withSign(text('productPriceNow')(detail)),
      oldPrice: withSign(text('productPrice')(detail)),
      shopName: tenantName,
      image: pictureRule('pic')(detail) || pictureRule('firstImg')(detail),
    },
    ser: {
      title: text('serProductName', 'productName')(detail),
      subtitle: providerName,
      price: text('specName')(detail) || withSign(text('productPriceNow')(detail)),
      shopName: tenantName,
      image: pictureRule('firstImg')(detail) || pictureRule('pic')(detail),
    },
    group: {
      title: text('groupName', 'productName')(detail),
      subtitle: `预计到达时间:${text('arrivalDateStr')(detail)}`,
      price: withSign(text('salePriceRange')(detail).split('-')[0] ?? ''),
      shopName: text('siteName')(detail),
      image: picturesRule('imgList')(detail)[0] ?? pictureRule('firstImg')(detail),
    },
  }[kind];
  return mallProduct({
    ...own,
    kind,
    title: own.title || unnamed,
    price: own.price || '¥0',
    productId,
    serProductId,
    employeeId: id('id')(detail),
    tenantId: id('tenantId')(detail),
    providerName,
    soldText: formatSold(real('sales')(detail) || real('sales')(item)),
    ratingText: formatRating(real('score')(item)),
    distanceText: formatDistance(count('distance')(item)),
    label: kind === 'mall' && text('type')(item) !== 'mall' ? '同城商圈' : labels[kind],
    content: text('content', 'serContent')(detail),
  });
}

export const LocalMallProductModel = { fromJson: (json: unknown) => readMallProduct(json) };
/** For lists that contain only products to be used at a shop. */
export const StoreProductModel = { fromJson: (json: unknown) => readMallProduct(json, '到店团购商品') };
/** For lists that contain only services at home, which may come without their `type`. */
export const ServiceProductModel = {
  fromJson: (json: unknown) => readMallProduct({ ...asMap(json), type: 'ser' }),
};
