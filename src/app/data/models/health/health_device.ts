/*
 * Reads the catalogue of devices and the measuring stations from server records. Categories form a
 * tree that is read recursively and sorted at each level below the top; `offered` filters and
 * sorts a flat list, such as the top level or the products. Stations are read separately: their
 * device lists may come under many keys, as arrays or as one text, and end up as plain names.
 */
import { asMap, asMaps, isMap, type Json } from '@/app/core/utils/json_value';
import { countRule, intRule, type Model, model, textRule } from '@/app/core/utils/readers';

const text = textRule({ trim: true, nullText: true });
const id = intRule();
const count = countRule();

/** Whether it is worn; undefined where the server doesn't say. */
function isWearable({ isWearable: said }: Json): boolean | undefined {
  // Going through text lets 1, "1", true and " TRUE " count alike.
  const word = String(said ?? '')
    .trim()
    .toLowerCase();
  if (['1', 'true', 'yes'].includes(word)) return true;
  // Any other word, such as "2" or an empty one, gives undefined and not false, so callers can
  // tell "no" from "not said".
  return ['0', 'false', 'no'].includes(word) ? false : undefined;
}

/**
 * Lowest `sortOrder` first. `toSorted` returns a new array and keeps entries with equal numbers in
 * the order received.
 */
const inOrder = <T extends { sortOrder: number }>(list: T[]) =>
  list.toSorted((a, b) => a.sortOrder - b.sortOrder);

/**
 * Kept apart from the model so that the interface below can take its field types from here without
 * the recursive `children`.
 */
const category = {
  id: id('id'),
  categoryCode: text('categoryCode'),
  categoryName: text('categoryName'),
  icon: text('icon'),
  isWearable,
  sortOrder: count('sortOrder'),
};

/** A kind of device in the catalogue, with the kinds below it. */
export interface HealthDeviceCategoryModel extends Model<ReturnType<typeof model<typeof category>>> {
  children: HealthDeviceCategoryModel[];
}

/**
 * The type is written out because the initializer refers to the constant itself, and TypeScript
 * can't infer a type from such a circle.
 */
export const HealthDeviceCategoryModel: { fromJson(json: unknown): HealthDeviceCategoryModel } = model({
  ...category,
  // Each child reads its own children the same way, so the recursion ends at categories for which
  // `asMaps` finds none.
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
  /** How the device talks. */
  protocolCode: text('protocolCode'),
  icon: text('icon'),
  description: text('description'),
  sortOrder: count('sortOrder'),
});
export type HealthDeviceProductModel = Model<typeof HealthDeviceProductModel>;

/** What can be offered: entries without an id or a name can't. */
export const offered = <T extends { id: number | bigint; sortOrder: number }>(
  list: T[],
  nameOf: (one: T) => string,
) => inOrder(list.filter((one) => one.id > 0 && nameOf(one) !== ''));

/**
 * The order of the keys is their priority: with ('cabinName', 'name'), a `cabinName` of " null "
 * is skipped and `name` is used.
 */
const filled =
  (...keys: string[]) =>
  (json: Json) =>
    keys.map((key) => String(json[key] ?? '').trim()).find((word) => word && word.toLowerCase() !== 'null') ??
    '';

const deviceNameKeys = ['deviceName', 'deviceTypeName', 'name', 'productName', 'equipmentName', 'typeName'];
/** The name that a server's answer about one device holds, or is. */
export const deviceName = (value: unknown): string =>
  typeof value === 'string' ? value.trim() : filled(...deviceNameKeys)(asMap(value));

const deviceListKeys = [
  'devices',
  'deviceList',
  'cabinDeviceList',
  'bindDeviceList',
  'deviceInfos',
  'healthDeviceList',
  'equipmentList',
  'deviceNames',
  'deviceNameList',
  'deviceTypeNames',
  'deviceTypes',
  'equipmentNames',
];

function deviceNames(json: Json): string[] {
  // The first array wins even if it is empty; a string counts only if it has more than spaces.
  const list = deviceListKeys
    .map((key) => json[key])
    .find((value) => Array.isArray(value) || (typeof value === 'string' && value.trim()));
  // A text is split at Western and Chinese commas, so "A，B、C" gives three names. Without any list,
  // '' splits into one blank name, which the filter below removes.
  const names = Array.isArray(list) ? list.map(deviceName) : String(list ?? '').split(/[,，、]/);
  return [...new Set(names.map((name) => name.trim()).filter(Boolean))];
}

/** A station in the neighbourhood where residents can measure themselves (健康小屋). */
export const HealthCabinModel = model({
  name: (json) => filled('cabinName', 'name', 'orgName')(json) || '健康小屋',
  // The parts from province to street are joined, without separators, only if no key holds a whole
  // address.
  address: (json) =>
    filled('addr', 'address', 'cabinAddress', 'detailAddress', 'location')(json) ||
    ['province', 'city', 'district', 'street'].map((key) => String(json[key] ?? '').trim()).join(''),
  // The check comes first because `deviceNames` looks up keys directly on the record.
  devices: (json) => (isMap(json) ? deviceNames(json) : []),
});
export type HealthCabinModel = Model<typeof HealthCabinModel>;
