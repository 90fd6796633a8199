/*
 * Reads a measuring station from a server record whose keys vary. Name and address take the first
 * usable text among several keys. The devices come from the first list found, whose entries
 * `deviceName` reduces to names before blanks and duplicates are dropped.
 */
import { asMap, isMap, type Json } from '@/app/core/utils/json_value';
import { type Model, model } from '@/app/core/utils/readers';

/**
 * Tries the keys in the given order and passes over blank texts and the word "null" in any case;
 * the result is '' if nothing is left.
 */
const filled =
  (...keys: string[]) =>
  (json: Json) =>
    keys.map((key) => String(json[key] ?? '').trim()).find((word) => word && word.toLowerCase() !== 'null') ??
    '';

const deviceNameKeys = ['deviceName', 'deviceTypeName', 'name', 'productName', 'equipmentName', 'typeName'];
/** Reads the name of a device, which the server sends as a text or in a record. */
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
  // An empty array also ends the search, so later keys are then not consulted; a blank string
  // doesn't end it.
  const list = deviceListKeys
    .map((key) => json[key])
    .find((value) => Array.isArray(value) || (typeof value === 'string' && value.trim()));
  const names = Array.isArray(list) ? list.map(deviceName) : String(list ?? '').split(/[,，、]/);
  // The Set keeps the first of equal names in its place: "A, B、A" gives ["A", "B"].
  return [...new Set(names.map((name) => name.trim()).filter(Boolean))];
}

/** A station in the neighbourhood where residents can measure themselves (健康小屋). */
export const HealthCabinModel = model({
  name: (json) => filled('cabinName', 'name', 'orgName')(json) || '健康小屋',
  address: (json) =>
    filled('addr', 'address', 'cabinAddress', 'detailAddress', 'location')(json) ||
    ['province', 'city', 'district', 'street'].map((key) => String(json[key] ?? '').trim()).join(''),
  devices: (json) => (isMap(json) ? deviceNames(json) : []),
});
export type HealthCabinModel = Model<typeof HealthCabinModel>;
