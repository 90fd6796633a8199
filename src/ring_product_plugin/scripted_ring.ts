import { clock, wait } from '@/platform/clock';
import type { RingChannel } from '@/platform/ring_channel';

type Reply = (argument: unknown) => unknown;

const ring = {
  macAddress: 'D4:1E:07:5A:C3:20',
  deviceIdentifier: 'D4:1E:07:5A:C3:20',
  name: 'V8 C320',
  rssiValue: -58,
};

const ok = (data: unknown) => ({ code: 0, data });
const seconds = () => Math.floor(clock.now() / 1000);

/** A simulated ring for the development build and for tests, which can change its `replies`. */
export class ScriptedRing implements RingChannel {
  readonly calls: [method: string, argument: unknown][] = [];

  readonly replies: Record<string, Reply> = {
    getBluetoothState: () => (this.#connected ? 2 : 0),
    scanDevice: async (time) => {
      await wait(Number(time) * 1000);
      return [ring];
    },
    connectDevice: (identifier) => {
      if (identifier !== ring.deviceIdentifier) return false;
      this.emit({ bluetoothStateChange: 2, deviceInfo: ring });
      return true;
    },
    disconnectDevice: () => {
      this.emit({ bluetoothStateChange: 0 });
      return true;
    },
    queryDeviceBasicInfo: () =>
      ok({
        deviceID: 8,
        deviceType: 1,
        batteryStatus: 0,
        batteryPower: 82,
        firmwareMajorVersion: 1,
        firmwareSubVersion: 5,
      }),
    queryDeviceHealthData: (type) => ok(this.#records[Number(type)] ?? []),
    realTimeDataUpload: () => {
      this.emit({ deviceRealStep: { step: 3260, distance: 2180, calories: 96 } });
      return ok('');
    },
    appControlMeasureHealthData: () => ok(''),
    setDeviceHealthMonitoringMode: () => ok(null),
    getDeviceFeature: () => ({ code: 1 }),
    queryDeviceMCU: () => ok(3),
    queryDeviceModel: () => ok('V8'),
  };

  #connected = false;
  #listener?: (event: unknown) => void;

  get #records(): Record<number, unknown[]> {
    const startTimeStamp = seconds();
    return {
      2: [{ startTimeStamp, heartRate: 72 }],
      3: [{ startTimeStamp, systolicBloodPressure: 118, diastolicBloodPressure: 76, mode: 0 }],
      4: [
        {
          startTimeStamp,
          bloodOxygen: 98,
          respirationRate: 16,
          hrv: 45,
          cvrr: 0,
          bloodGlucose: '5.6',
          fat: '0',
          temperature: '36.5',
        },
      ],
    };
  }

  async invoke(method: string, argument?: unknown) {
    this.calls.push([method, argument]);
    return this.replies[method]?.(argument);
  }

  onCall() {}

  listen(listener: (event: unknown) => void) {
    this.#listener = listener;
    return () => {
      if (this.#listener === listener) this.#listener = undefined;
    };
  }

  /** Delivers an event as the ring's software would. */
  emit(event: unknown) {
    if (typeof event === 'object' && event && 'bluetoothStateChange' in event)
      this.#connected = event.bluetoothStateChange === 2;
    this.#listener?.(event);
  }
}
