import { ownPreferences } from '@/app/data/services/own_preferences';
import { codeKeys, type HealthDeviceItem, isSame, nameOf, plainCode } from './health_device_item';

interface Ring {
  deviceIdentifier: string;
  macAddress: string;
  name: string;
}

type Bound = Pick<HealthDeviceItem, 'deviceCode'>;
const knownAsKey = ({ deviceCode }: Bound) => `ring_known_as_${deviceCode}`;

/** Whether the code is a Bluetooth address. Zeros stand for an unknown one. */
const isAddress = (code: string) => /^(?!0+$)[\da-f]{12}$/.test(plainCode(code));

/**
 * Adds a code by which this phone finds the bound ring, whoever in the family wears it, until it is unbound: its Bluetooth
 * address, if the phone tells it. Each iPhone has identifiers of its own for rings, and they may change when it restarts.
 */
export const rememberRing = (device: Bound, { deviceIdentifier, macAddress }: Ring) =>
  ownPreferences.set(knownAsKey(device), isAddress(macAddress) ? macAddress : deviceIdentifier);
export const forgetRing = (device: HealthDeviceItem) => ownPreferences.remove(knownAsKey(device));

const ringCodes = (device: HealthDeviceItem) =>
  [device.deviceCode, ...codeKeys.map((key) => device.rawData[key]), ownPreferences.get(knownAsKey(device))]
    .map(plainCode)
    .filter(Boolean);

/** Finds the bound ring among those in range, by code. Without a code, a name counts if only one ring has it. */
export function findBoundRing<T extends Ring>(rings: T[], device: HealthDeviceItem): T | undefined {
  const codes = ringCodes(device);
  if (codes.length > 0)
    return rings.find(({ deviceIdentifier, macAddress }) =>
      [deviceIdentifier, macAddress].some((code) => codes.includes(plainCode(code))),
    );
  return findNamedRing(rings, device);
}

/** Finds the only ring with the bound one's name or model. If both have a Bluetooth address, they are two rings. */
export function findNamedRing<T extends Ring>(rings: T[], device: HealthDeviceItem): T | undefined {
  const hasAddress = ringCodes(device).some(isAddress);
  // In the catalogue, `device.name` is the product's.
  const names = [device.name, nameOf(device.rawData), device.productModel];
  const fitting = rings.filter(
    ({ name, deviceIdentifier, macAddress }) =>
      names.some((known) => isSame(known.trim(), name.trim())) &&
      !(hasAddress && [deviceIdentifier, macAddress].some(isAddress)),
  );
  return fitting.length === 1 ? fitting[0] : undefined;
}
