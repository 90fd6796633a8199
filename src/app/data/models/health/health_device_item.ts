import { type Int64, isMap, type Json, textOf } from '@/app/core/utils/json_value';
import type { HealthDeviceCategoryModel, HealthDeviceProductModel } from './health_device_category';
import { id, text } from './health_readers';

/** The kinds that binding and scanning tell apart. "scale" includes every device that isn't worn. */
export type HealthDeviceKind = 'watch' | 'ring' | 'scale';

const labels: Record<HealthDeviceKind, string> = {
  watch: '智能手表',
  ring: '健康智能戒指',
  scale: '智能体重秤',
};

/** A device on the device pages: one that is bound, or one from the catalogue. */
export interface HealthDeviceItem {
  kind: HealthDeviceKind;
  name: string;
  /** Its model, maker or code. */
  detailName: string;
  isBound: boolean;
  /** Wearables are bound to a health archive, other devices to the resident by their serial number. */
  isWearable: boolean;
  bindingId: Int64;
  deviceCode: string;
  categoryId: Int64;
  categoryCode: string;
  productId: Int64;
  productModel: string;
  iconUrl: string;
  /** The server's record of the binding; empty if not bound. */
  rawData: Json;
}

export const codeKeys = [
  'deviceCode',
  'device_code',
  'devCode',
  'deviceIdentifier',
  'device_identifier',
  'macAddress',
  'mac_address',
  'mac',
  'imei',
  'sn',
  'deviceSn',
  'deviceSN',
  'uuid',
];
const codeOf = text(...codeKeys);
/** Codes are written with and without separators: "D4:1E:07" is "d41e07". */
export const plainCode = (code: unknown) =>
  String(code ?? '')
    .toLowerCase()
    .replace(/[\s:-]/g, '');
export const nameOf = text('deviceName', 'device_name', 'name', 'devName', 'productName', 'title');
const productIdOf = id('productId', 'deviceProductId', 'modelId');
const modelOf = text('productModel', 'deviceModel', 'model');
const categoryIdOf = id('categoryId', 'deviceCategoryId', 'typeId');
const categoryCodeOf = text('categoryCode', 'deviceCategoryCode', 'deviceType', 'type');
const bindingIdOf = id('bindingId', 'bindId', 'bindingRecordId', 'recordId', 'relationId', 'id');
const iconOf = text('icon', 'deviceIcon', 'pic', 'image');

const isRing = (words: string) => /ring|戒指/i.test(words);

const wornKind = (row: Json) => (isRing(categoryCodeOf(row) || nameOf(row)) ? 'ring' : 'watch');

/** Reads a bound wearable from the server's record of its binding. */
export function boundDevice(row: Json, kind: HealthDeviceKind = wornKind(row)): HealthDeviceItem {
  return {
    kind,
    name: nameOf(row) || labels[kind],
    detailName: text('detailName')(row) || modelOf(row),
    isBound: true,
    isWearable: true,
    bindingId: bindingIdOf(row),
    deviceCode: codeOf(row),
    categoryId: categoryIdOf(row),
    categoryCode: categoryCodeOf(row),
    productId: productIdOf(row),
    productModel: modelOf(row),
    iconUrl: iconOf(row),
    rawData: row,
  };
}

/** The same for a device that isn't worn, such as a scale. */
export const homeDevice = (row: Json): HealthDeviceItem => ({
  ...boundDevice(row, 'scale'),
  isWearable: false,
});

const boundCode = text('deviceCode', 'device_code', 'devCode', 'imei', 'sn', 'deviceSn', 'deviceSN');
/** The code for unbinding a wearable. A Bluetooth address is used only if the binding has no other code. */
export const unbindingCode = ({ rawData, deviceCode }: HealthDeviceItem) => boundCode(rawData) || deviceCode;

const ownIdOf = id('homeDevid', 'homeDevId', 'healthDeviceId', 'deviceId', 'device_id');
/** The id for requesting the details of a device that isn't worn. `id` counts only if its binding has another one. */
export function homeDeviceId({ rawData, bindingId }: HealthDeviceItem): Int64 {
  const other = id('id')(rawData);
  return ownIdOf(rawData) || (other === bindingId ? 0 : other);
}

const isHome = ({ categoryCode, categoryName }: HealthDeviceCategoryModel) =>
  /home|house/i.test(categoryCode) || /居家|家用/.test(categoryName);

/** Whether a shelf (a top category) has wearables: as its subcategories say if they agree, else by its code or name. */
function isWornShelf(shelf: HealthDeviceCategoryModel): boolean {
  const said = new Set(shelf.children.map(({ isWearable }) => isWearable).filter((one) => one !== undefined));
  return said.size === 1 ? said.has(true) : !isHome(shelf);
}

/** The kinds of devices on a shelf, which is a top category of the catalogue. */
export const devicesOn = (shelf: HealthDeviceCategoryModel): HealthDeviceItem[] =>
  shelf.children.map((one) => {
    const { categoryCode, categoryName, icon: iconUrl } = one;
    const isWearable = one.isWearable ?? isWornShelf(shelf);
    const words = `${categoryCode} ${categoryName}`;
    const isScale = !isWearable || /scale|体重|血压|血糖/i.test(words);
    return {
      kind: isRing(words) ? 'ring' : isScale ? 'scale' : 'watch',
      name: categoryName,
      detailName: '',
      isBound: false,
      isWearable,
      bindingId: 0,
      deviceCode: '',
      categoryId: one.id,
      categoryCode,
      productId: 0,
      productModel: '',
      iconUrl,
      rawData: {},
    };
  });

export const isSame = (one: string, other: string) => one !== '' && one.toLowerCase() === other.toLowerCase();

/** Whether a bound device is this product: by the product's id, or if the binding has none, by its model or name. */
function isProduct(device: HealthDeviceItem, { id, productModel, productName }: HealthDeviceProductModel) {
  if (device.productId > 0) return device.productId === id;
  return isSame(device.productModel, productModel) || isSame(device.name, productName);
}

/**
 * The products of one kind of device. Those that match a device in `bound` are marked as bound. If the catalogue has no
 * products of this kind, the bound devices are returned instead.
 */
export function productsOf(
  kind: HealthDeviceItem,
  products: HealthDeviceProductModel[],
  bound: HealthDeviceItem[],
): HealthDeviceItem[] {
  const isOfKind = ({ categoryId, categoryCode, rawData }: HealthDeviceItem) => {
    if (categoryId > 0) return categoryId === kind.categoryId;
    // Some bindings have no category, only a name such as "智能手表 W9".
    const name = nameOf(rawData);
    const isNamed = name !== '' && (name.includes(kind.name) || kind.name.includes(name));
    return isNamed || isSame(categoryCode, kind.categoryCode);
  };
  if (products.length === 0) return bound.filter(isOfKind);
  // If there is only one product, any device of this kind is it.
  const isOnly = products.length === 1;
  return products.map((product) => {
    const { productName, productModel, manufacturer, icon } = product;
    const found = bound.find((one) => isProduct(one, product) || (isOnly && isOfKind(one)));
    return {
      ...kind,
      name: productName,
      detailName: productModel || manufacturer,
      categoryId: product.categoryId > 0 ? product.categoryId : kind.categoryId,
      productId: product.id,
      productModel,
      iconUrl: icon || kind.iconUrl,
      ...(found && {
        isBound: true,
        isWearable: found.isWearable,
        bindingId: found.bindingId,
        deviceCode: found.deviceCode,
        rawData: found.rawData,
      }),
    };
  });
}

const kindKeys = ['categoryName', 'deviceCategoryName', 'category', 'deviceTypeName', 'productName'];

export const isPulseDevice = ({ name, categoryCode, rawData }: HealthDeviceItem) =>
  [name, ...kindKeys.map((key) => textOf(rawData[key]))].some((words) => words.includes('脉诊')) ||
  /pulse/i.test(categoryCode);

/** The response to a new binding is its record, or only its id. */
const bindingRow = (answer: unknown): Json => (isMap(answer) ? answer : { bindingId: answer });

/** Turns a device from the catalogue into a bound one, once the server has bound it. */
export function asBound(offer: HealthDeviceItem, deviceCode: string, answer: unknown): HealthDeviceItem {
  const { kind, name, detailName, isWearable, categoryId, categoryCode, productId, productModel, iconUrl } =
    offer;
  const row = {
    categoryId,
    categoryCode,
    productId,
    productModel,
    icon: iconUrl,
    ...bindingRow(answer),
    deviceName: name,
    detailName,
    deviceCode,
  };
  return isWearable ? boundDevice(row, kind) : homeDevice(row);
}
