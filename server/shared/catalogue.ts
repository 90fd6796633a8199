import type { Int64 } from '../../src/app/core/utils/json_value.ts';
import { byId, refuse } from '../domain.ts';
import { seedCatalogue } from '../seeds/catalogue.ts';
import type { Place } from '../seeds/places.ts';
import type { Resident, World } from '../world.ts';

export interface Category {
  id: Int64;
  name: string;
  picture: string;
  /** Whether its products are bought at a shop, done at home, or bought together by the estate. */
  trade: Trade;
  parent?: Category;
}

export type Trade = 'store' | 'service' | 'group';

export interface Shop {
  kind: 'shop';
  id: Int64;
  name: string;
  picture: string;
  text: string;
  phone: string;
  place: Place;
  /** Out of 5. */
  score: number;
  hours: string;
}

/** Does services at residents' homes. */
export interface Worker {
  id: Int64;
  shop: Shop;
  name: string;
  avatar: string;
  sex: '0' | '1';
  text: string;
  score: number;
}

export interface Spec {
  id: Int64;
  name: string;
  fen: number;
  /** The price before the reduction. */
  oldFen: number;
  stock: number;
}

export interface Product {
  kind: 'product';
  id: Int64;
  trade: Trade;
  shop: Shop;
  category: Category;
  name: string;
  text: string;
  pictures: string[];
  /** At least one; the first is what lists show. */
  specs: [Spec, ...Spec[]];
  sold: number;
  score: number;
  /** Who does it, when it is a service. */
  workers: Worker[];
  /** Where buyers pick up the goods; only for group buying. */
  pickup?: PickupPoint;
  /** The end of a flash sale. */
  saleEnds?: number;
}

/** Where the leader of a group, a neighbour, hands out its goods. */
export interface PickupPoint {
  id: Int64;
  leader: Resident;
  name: string;
  place: Place;
}

export interface Banner {
  id: Int64;
  title: string;
  picture: string;
  /** A taller picture for the group-buying page, where a bar covers its top. */
  tall?: string;
  where: Trade | 'home' | 'charity';
  product?: Product;
}

export interface Catalogue {
  categories: Category[];
  shops: Shop[];
  workers: Worker[];
  products: Product[];
  pickups: PickupPoint[];
  banners: Banner[];
}

/** All that the shops around the estate offer. Ends flash sales whose time is over. */
export function catalogueOf(world: World): Catalogue {
  const catalogue = world.part('catalogue', () => seedCatalogue(world));
  for (const product of catalogue.products) {
    if (!product.saleEnds || product.saleEnds > world.now()) continue;
    for (const spec of product.specs) spec.fen = spec.oldFen;
    product.saleEnds = undefined;
  }
  return catalogue;
}

export const productOf = (world: World, id: unknown): Product =>
  byId(catalogueOf(world).products, id) ?? refuse('商品不存在或已下架');

export const shopOf = (world: World, id: unknown): Shop =>
  byId(catalogueOf(world).shops, id) ?? refuse('店铺不存在');

/** Works out the price from the catalogue. The price that the app sends is never trusted. */
export function priceOf(product: Product, specId: unknown, count: number): { spec: Spec; fen: number } {
  const spec = byId(product.specs, specId) ?? refuse('请选择规格');
  if (!Number.isSafeInteger(count) || count < 1) refuse('购买数量不正确');
  if (count > spec.stock) refuse('库存不足');
  return { spec, fen: spec.fen * count };
}
