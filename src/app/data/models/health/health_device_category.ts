/*
 * Reads the catalogue of devices: a tree of categories and the products that refer to them by
 * `categoryId`. Each category reads and sorts its own subcategories, while `offered` does the
 * sorting for a list that the caller holds and also drops unusable entries. That filter doesn't
 * reach into `children`.
 */
import { asMaps, type Json } from '@/app/core/utils/json_value';
import { countRule, intRule, type Model, model, textRule } from '@/app/core/utils/readers';

const text = textRule({ trim: true, nullText: true });
const id = intRule();
const count = countRule();

/** Whether it is worn; undefined where the server doesn't say. */
function isWearable({ isWearable: said }: Json): boolean | undefined {
  const word = String(said ?? '')
    .trim()
    .toLowerCase();
  // Numbers and booleans were turned into text above, so 1 and true match here as well as "1" and
  // "True".
  if (['1', 'true', 'yes'].includes(word)) return true;
  return ['0', 'false', 'no'].includes(word) ? false : undefined;
}

/**
 * Sorts a copy in ascending order, leaving the caller's list as it was; entries with equal numbers
 * keep their order.
 */
const inOrder = <T extends { sortOrder: number }>(list: T[]) =>
  list.toSorted((a, b) => a.sortOrder - b.sortOrder);

const category = {
  id: id('id'),
  categoryCode: text('categoryCode'),
  categoryName: text('categoryName'),
  icon: text('icon'),
  isWearable,
  sortOrder: count('sortOrder'),
};

/** A category of devices in the catalogue, with its subcategories. */
export interface HealthDeviceCategoryModel extends Model<ReturnType<typeof model<typeof category>>> {
  /**
   * The same type again, so the tree may have any depth.
   */
  children: HealthDeviceCategoryModel[];
}

/**
 * Needs its explicit type, since `children` uses this constant inside its own initializer.
 */
export const HealthDeviceCategoryModel: { fromJson(json: unknown): HealthDeviceCategoryModel } = model({
  ...category,
  children: ({ children }): HealthDeviceCategoryModel[] =>
    inOrder(asMaps(children).map(HealthDeviceCategoryModel.fromJson)),
});

export const HealthDeviceProductModel = model({
  id: id('id'),
  categoryId: id('categoryId'),
  categoryName: text('categoryName'),
  parentCategoryName: text('parentCategoryName'),
  manufacturer: text('manufacturer'),
  productModel: text('productModel'),
  productName: text('productName'),
  protocolCode: text('protocolCode'),
  icon: text('icon'),
  description: text('description'),
  sortOrder: count('sortOrder'),
});
export type HealthDeviceProductModel = Model<typeof HealthDeviceProductModel>;

/** Sorts the entries of the catalogue and leaves out those without an id or a name. */
export const offered = <T extends { id: number | bigint; sortOrder: number }>(
  list: T[],
  nameOf: (one: T) => string,
) => inOrder(list.filter((one) => one.id > 0 && nameOf(one) !== ''));
