import { type Int64, isMap, type Json } from '@/app/core/utils/json_value';
import type { HealthDeviceCategoryModel, HealthDeviceProductModel } from './health_device_category';
import { id, text } from './health_readers';

/** What binding and scanning tell apart. Whatever stands at home is a "scale". */
export type HealthDeviceKind = 'watch' | 'ring' | 'scale';

const labels: Record<HealthDeviceKind, string> = {
  watch: '智能手表',
  ring: '健康智能戒指',
  scale: '智能体重秤',
};

/** One device as the device pages show it: bound, or on offer. */
export interface HealthDeviceItem {
  kind: HealthDeviceKind;
  name: string;
  /** Its model, maker or code. */
  detailName: string;
  isBound: boolean;
  /** Worn ones are bound to an archive, the others to the resident by serial number. */
  isWearable: boolean;
  bindingId: Int64;
  deviceCode: string;
  categoryId: Int64;
  categoryCode: string;
  productId: Int64;
  productModel: string;
  iconUrl: string;
  /** What the server said about the binding. */
  rawData: Json;
}

const codeKeys = [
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
const nameOf = text('deviceName', 'device_name', 'name', 'devName', 'productName', 'title');
const productIdOf = id('productId', 'deviceProductId', 'modelId');
const modelOf = text('productModel', 'deviceModel', 'model');
const categoryIdOf = id('categoryId', 'deviceCategoryId', 'typeId');
const categoryCodeOf = text('categoryCode', 'deviceCategoryCode', 'deviceType', 'type');
const bindingIdOf = id('bindingId', 'bindId', 'bindingRecordId', 'recordId', 'relationId', 'id');
const iconOf = text('icon', 'deviceIcon', 'pic', 'image');

const isRing = (words: string) => /ring|戒指/i.test(words);

const wornKind = (row: Json) => (isRing(categoryCodeOf(row) || nameOf(row)) ? 'ring' : 'watch');

/** A device that is bound to somebody's archive, from the server's row about it. */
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

/** One that stands at home, from what is known about its binding. */
export const homeDevice = (row: Json): HealthDeviceItem => ({
  ...boundDevice(row, 'scale'),
  isWearable: false,
});

const boundCode = text('deviceCode', 'device_code', 'devCode', 'imei', 'sn', 'deviceSn', 'deviceSN');
/** The code under which the server unbinds what is worn; a Bluetooth address only counts where there is no other. */
export const unbindingCode = ({ rawData, deviceCode }: HealthDeviceItem) => boundCode(rawData) || deviceCode;

/** The id under which the server describes a device that stands at home. */
export const homeDeviceId = ({ rawData, bindingId }: HealthDeviceItem): Int64 =>
  id('homeDevid', 'homeDevId', 'healthDeviceId', 'deviceId', 'device_id', 'id')(rawData) || bindingId;

const isHome = ({ categoryCode, categoryName }: HealthDeviceCategoryModel) =>
  /home|house/i.test(categoryCode) || /居家|家用/.test(categoryName);

/** Whether a shelf of the catalogue holds what is worn: as its devices say, if they agree. */
function isWornShelf(shelf: HealthDeviceCategoryModel): boolean {
  const said = new Set(shelf.children.map(({ isWearable }) => isWearable).filter((one) => one !== undefined));
  return said.size === 1 ? said.has(true) : !isHome(shelf);
}

/** The kinds of devices on one shelf of the catalogue. */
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

const isSame = (one: string, other: string) => one !== '' && one.toLowerCase() === other.toLowerCase();

/** What can be bound of one kind. Those that a bound row speaks of show as bound. */
export function productsOf(
  kind: HealthDeviceItem,
  products: HealthDeviceProductModel[],
  bound: HealthDeviceItem[],
): HealthDeviceItem[] {
  return products.map((product) => {
    const { productName, productModel, manufacturer, icon } = product;
    const found = bound.find(
      (one) =>
        (one.productId > 0 && one.productId === product.id) ||
        (one.productId <= 0 && (isSame(one.productModel, productModel) || isSame(one.name, productName))) ||
        (products.length === 1 && one.categoryId > 0 && one.categoryId === kind.categoryId),
    );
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
        bindingId: found.bindingId,
        deviceCode: found.deviceCode,
        rawData: found.rawData,
      }),
    };
  });
}

export const isPulseDevice = ({ name, categoryCode, rawData }: HealthDeviceItem) =>
  /脉诊/.test(
    `${name} ${text('categoryName', 'deviceCategoryName', 'deviceTypeName', 'productName')(rawData)}`,
  ) || /pulse/i.test(categoryCode);

const plainCode = (code: unknown) =>
  String(code ?? '')
    .toLowerCase()
    .replace(/[\s:-]/g, '');

interface Ring {
  deviceIdentifier: string;
  macAddress: string;
  name: string;
}

/** Which of the rings in reach is the bound one. A name will do only where the binding has no code, and one ring fits. */
export function findBoundRing<T extends Ring>(rings: T[], device: HealthDeviceItem): T | undefined {
  const codes = [device.deviceCode, ...codeKeys.map((key) => device.rawData[key])]
    .map(plainCode)
    .filter(Boolean);
  if (codes.length > 0)
    return rings.find(({ deviceIdentifier, macAddress }) =>
      [deviceIdentifier, macAddress].some((code) => codes.includes(plainCode(code))),
    );
  const fitting = rings.filter(({ name }) =>
    [device.name, device.productModel].some((known) => isSame(known.trim(), name.trim())),
  );
  return fitting.length === 1 ? fitting[0] : undefined;
}

/** What the server says about the binding that was just made: a row, or only its id. */
const bindingRow = (answer: unknown): Json => (isMap(answer) ? answer : { id: answer });

/** A device on offer after it was bound. */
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
