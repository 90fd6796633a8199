import type { ScanResult } from '@capacitor-community/bluetooth-le';
import { isNative } from './native';
import { simulated } from './simulated';

export interface BleSighting {
  deviceId: string;
  /** The advertised name; may be empty. */
  name: string;
  rssi: number;
}

export interface BleCharacteristic {
  /** The UUIDs of the characteristic and of its service. */
  uuid: string;
  service: string;
  writable: boolean;
  /** It only takes writes with response. Phones report no error for others, and the device ignores them. */
  needsResponse?: boolean;
  notifies: boolean;
}

/** The phone's side of Bluetooth Low Energy. */
export interface BleCentral {
  /**
   * Scans for devices of any kind. Resolves with a function that stops the scan. A browser shows its own list instead,
   * where the resident picks a device, and gives the app access only to these `services` (UUIDs).
   */
  scan(services: string[], seen: (sighting: BleSighting) => void): Promise<() => Promise<void>>;
  /** `lost` is called when the connection ends, whichever side ended it. `timeout` is in ms. */
  connect(deviceId: string, timeout: number, lost: () => void): Promise<BleLink>;
}

export interface BleLink {
  characteristics(): Promise<BleCharacteristic[]>;
  read(from: BleCharacteristic): Promise<Uint8Array>;
  write(to: BleCharacteristic, bytes: Uint8Array): Promise<void>;
  writeWithoutResponse(to: BleCharacteristic, bytes: Uint8Array): Promise<void>;
  listen(to: BleCharacteristic, heard: (bytes: Uint8Array) => void): Promise<void>;
  /** Resolves with the size that phone and device have agreed on. */
  requestMtu(size: number): Promise<number>;
  disconnect(): Promise<void>;
}

const load = async () => {
  const { BleClient, ScanMode } = await import('@capacitor-community/bluetooth-le');
  await BleClient.initialize({ androidNeverForLocation: true });
  return { ble: BleClient, ScanMode };
};

let loaded: ReturnType<typeof load> | undefined;

/** Initializes the plugin once. A second time would make it forget its devices on iPhones. */
const plugin = () => {
  loaded ??= load().catch((error) => {
    loaded = undefined;
    throw error;
  });
  return loaded;
};

const toBytes = (data: DataView) => new Uint8Array(data.buffer, data.byteOffset, data.byteLength).slice();
const toView = (bytes: Uint8Array) => new DataView(bytes.slice().buffer);

/** On Android, `localName` is what the phone remembers. After a connection, that may be missing or another name. */
function advertisedName({ device, localName, rawAdvertisement }: ScanResult) {
  let name = localName ?? device.name ?? '';
  if (!rawAdvertisement) return name;
  // Records of a length, a type and a content. The types 8 and 9 are names, which some devices end with a zero.
  for (let rest = toBytes(rawAdvertisement); rest[0]; rest = rest.subarray(rest[0] + 1)) {
    if (rest[1] !== 8 && rest[1] !== 9) continue;
    name = new TextDecoder().decode(rest.subarray(2, rest[0] + 1)).replaceAll('\0', '') || name;
  }
  return name;
}

const system: BleCentral = {
  async scan(services, seen) {
    const { ble, ScanMode } = await plugin();
    if (!isNative()) {
      const { deviceId, name = '' } = await ble.requestDevice({ optionalServices: services });
      seen({ deviceId, name, rssi: 0 });
      return async () => {};
    }
    await ble.requestLEScan({ allowDuplicates: true, scanMode: ScanMode.SCAN_MODE_LOW_LATENCY }, (result) =>
      seen({ deviceId: result.device.deviceId, name: advertisedName(result), rssi: result.rssi ?? 0 }),
    );
    return () => ble.stopLEScan();
  },

  async connect(deviceId, timeout, lost) {
    const { ble } = await plugin();
    // Android also reports a failed attempt to connect as a disconnection.
    let connected = false;
    await ble
      .connect(deviceId, () => connected && lost(), { timeout })
      .catch(async (error) => {
        // Android may stay connected, and then no search finds the device. If it isn't connected, `getServices` fails
        // at once, but `disconnect` only after five seconds.
        await ble
          .getServices(deviceId)
          .then(() => ble.disconnect(deviceId))
          .catch(() => {});
        throw error;
      });
    connected = true;
    // Phones may not report the connections that end because Bluetooth is switched off.
    await ble.startEnabledNotifications((isOn) => {
      if (isOn || !connected) return;
      connected = false;
      lost();
      // Otherwise Android's plugin may still take the device for connected when Bluetooth is on again.
      ble.disconnect(deviceId).catch(() => {});
    });
    return {
      async characteristics() {
        const services = await ble.getServices(deviceId);
        return services.flatMap((service) =>
          service.characteristics.map(({ uuid, properties }) => ({
            uuid,
            service: service.uuid,
            writable: properties.write || properties.writeWithoutResponse,
            needsResponse: !properties.writeWithoutResponse,
            notifies: properties.notify || properties.indicate,
          })),
        );
      },
      read: async ({ service, uuid }) => toBytes(await ble.read(deviceId, service, uuid)),
      write: ({ service, uuid }, bytes) => ble.write(deviceId, service, uuid, toView(bytes)),
      writeWithoutResponse: ({ service, uuid }, bytes) =>
        ble.writeWithoutResponse(deviceId, service, uuid, toView(bytes)),
      listen: ({ service, uuid }, heard) =>
        ble.startNotifications(deviceId, service, uuid, (data) => heard(toBytes(data))),
      // The plugin negotiates the largest size itself while it connects. Afterwards the result can only be read.
      requestMtu: () => ble.getMtu(deviceId),
      disconnect: () => ble.disconnect(deviceId),
    };
  },
};

/**
 * `missing`: the phone has no Bluetooth. `off`: it is switched off. Before version 12, Android finds devices only with
 * the permission for the location (else `locationRefused`), and while the location service is on (else `noLocation`).
 */
export type BluetoothAccess = 'ready' | 'refused' | 'locationRefused' | 'off' | 'noLocation' | 'missing';

async function needsLocation() {
  const { Device } = await import('@capacitor/device');
  const { androidSDKVersion = 31 } = await Device.getInfo();
  return androidSDKVersion < 31;
}

/** Shows the phone's permission dialog if needed, and resolves with whether Bluetooth can be used. */
export async function askForBluetooth(): Promise<BluetoothAccess> {
  if (!isNative()) return 'ready';
  try {
    const { ble } = await plugin();
    if (!(await ble.isEnabled())) return 'off';
    return (await needsLocation()) && !(await ble.isLocationEnabled()) ? 'noLocation' : 'ready';
  } catch (error) {
    if (/denied/i.test(String(error))) return (await needsLocation()) ? 'locationRefused' : 'refused';
    if (/not supported/i.test(String(error))) return 'missing';
    throw error;
  }
}

/** In a browser, the app for the stand-in server uses simulated devices. */
export const bleCentral: BleCentral = isNative() ? system : (simulated.bleCentral ?? system);
