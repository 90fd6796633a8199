import { asMap, asMaps, isMap, type Json } from '@/app/core/utils/json_value';
import { intRule, type Model, model, textRule } from '@/app/core/utils/readers';
import { PetRecommendFocusFeedModel } from './pet_assistant_models';
import { PetManagerApi } from './pet_manager_api';

const text = textRule();
const id = intRule();

/** 12 is "¥12", 12.5 "¥12.50"; a text keeps its own figures. */
function priceText(json: Json): string {
  const keys = [
    'productPriceNow',
    'productPrice',
    'salePrice',
    'price',
    'amount',
    'lowestPrice',
    'originalPrice',
  ];
  const value = keys.map((key) => json[key]).find((price) => price !== null && price !== undefined);
  if (typeof value === 'number') return `¥${Number.isInteger(value) ? value : value.toFixed(2)}`;
  const price = String(value ?? '').trim();
  return price.startsWith('¥') ? price : `¥${price || 0}`;
}

/** A category in the list of popular products. */
const PromoCategory = model({
  image: text('imageUrl', 'image', 'coverImage', 'pic'),
  title: text('category', 'title', 'name', 'productName'),
  score: text('scoreLabel', 'score', 'rating'),
  distance: text('distance', 'distanceByUnit', 'subtitle'),
});

export const PromoProduct = model({
  reason: (json) =>
    text('recommendReason', 'recommendTitle', 'merchantName', 'shopName', 'storeName')(json) || '推荐内容',
  title: (json) => text('title', 'productName', 'goodsName', 'name')(json) || '暂无推荐商品',
  image: text('productImage', 'coverImage', 'imageUrl', 'image', 'bannerImage', 'picture', 'pic'),
  priceText,
  productId: id(
    'productId',
    'goodsId',
    'groupProductId',
    'groupId',
    'id',
    'product_id',
    'goods_id',
    'group_product_id',
    'group_id',
  ),
  tenantId: id('tenantId', 'tenant_id', 'merchantId', 'shopId', 'storeId'),
  shopName: text('merchantName', 'shopName', 'storeName', 'tenantName', 'siteName'),
});
export type PromoProduct = Model<typeof PromoProduct>;

/** Each product belongs to the category at the same index. Some categories have none, so gaps are kept. */
const inPlaces = (products: unknown) =>
  Array.isArray(products)
    ? products.map((product) => (isMap(product) ? PromoProduct.fromJson(product) : undefined))
    : [];

/** Ask the server for products and for posts. Each resolves to undefined when that fails. */
export const promoSources = [PetManagerApi.getRecommendedUsers, PetManagerApi.getFocusFeed].map(
  (ask) => async () => (await ask().catch(() => undefined))?.data,
);

/** The recommendations shown after the sign-in: products and posts, and the speech that goes with each of the two. */
export const readPromo = ([products, posts]: unknown[]) => ({
  categories: asMaps(asMap(products).primaryCategories).map(PromoCategory.fromJson),
  products: inPlaces(asMap(products).recommendedProducts),
  posts: PetRecommendFocusFeedModel.fromJson(asMap(posts)).currentItems,
  speech: [text('voice_stream')(asMap(products)), text('audio_data')(asMap(posts))] as const,
});
export type Promo = ReturnType<typeof readPromo>;
