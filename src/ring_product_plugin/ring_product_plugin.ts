import { makeObservable, observableRef } from 'mobx';
import { isMap, type Json } from '@/app/core/utils/json_value';
import type { Model } from '@/app/core/utils/readers';
import { printDebug } from '@/app/data/services/logger_service';
import { wait } from '@/platform/clock';
import { type RingChannel, ringChannel } from '@/platform/ring_channel';
import {
  BloodPressureDataInfo,
  BluetoothDevice,
  BodyIndexDataInfo,
  CombinedDataDataInfo,
  DeviceAppControlMeasureHealthDataType,
  DeviceBasicInfo,
  DeviceFeature,
  DeviceMcuPlatform,
  DeviceRealTimeDataType,
  HeartRateDataInfo,
  HistoryWearInfo,
  InvasiveComprehensiveDataInfo,
  type PluginResponse,
  SleepDataInfo,
  SportModeDataInfo,
  StepDataInfo,
  strictly,
} from './ring_product_plugin_data_type';

/** The kinds of records that the ring stores, by the `type` of `queryDeviceHealthData`. */
const healthRecords = {
  0: StepDataInfo,
  1: SleepDataInfo,
  2: HeartRateDataInfo,
  3: BloodPressureDataInfo,
  4: CombinedDataDataInfo,
  5: InvasiveComprehensiveDataInfo,
  6: SportModeDataInfo,
  7: BodyIndexDataInfo,
  8: HistoryWearInfo,
};
type HealthRecords = typeof healthRecords;
type HealthRecord<Type> = Type extends keyof HealthRecords ? Model<HealthRecords[Type]> : never;

/** The value of `bluetoothStateChange` and `getBluetoothState` while a ring is connected. */
export const ringConnected = 2;

/**
 * The smart ring, through its maker's SDK on the phone. Calls reject if the reply has an unexpected form. If the ring
 * refuses something, they resolve with a `code` other than 0.
 */
export class RingProductPlugin {
  /** Set when the ring reports that it is connected. */
  connectedDevice?: BluetoothDevice = undefined;

  #channel: RingChannel;
  #stopListening?: () => void;

  constructor(channel = ringChannel()) {
    this.#channel = channel;
    makeObservable(this, { connectedDevice: observableRef });
  }

  readonly BleInit = {
    initPlugin: async () => {
      this.#channel.onCall((method, argument) => {
        if (method === 'upgradeState') printDebug(`ota 参数 ${JSON.stringify(argument)}`);
      });
      await this.#channel.invoke('initPlugin', [true, true]);
    },

    getBluetoothState: async () => {
      const state = await this.#channel.invoke('getBluetoothState');
      return isNone(state) ? undefined : strictly.integer(state, 'getBluetoothState');
    },

    /** Replaces the previous listener. */
    onListening: (listener: (event: Json) => void) => {
      this.#stopListening?.();
      this.#stopListening = this.#channel.listen((event) => {
        if (!isMap(event)) return;
        printDebug(`===== onListening ==== ${Object.keys(event)}`);
        if ('bluetoothStateChange' in event && 'deviceInfo' in event) this.#followLink(event);
        listener(event);
      });
    },

    scanDevice: async (seconds: number) => {
      const found = strictly.list((await this.#channel.invoke('scanDevice', seconds)) ?? [], 'scanDevice');
      printDebug(`设备列表 ${found.length}`);
      return found.map((device) => BluetoothDevice.fromJson(strictly.map(device, 'scanDevice')));
    },

    connectDevice: (device: BluetoothDevice) => this.#switch('connectDevice', device.deviceIdentifier),

    disconnectDevice: async () => {
      const disconnected = await this.#switch('disconnectDevice', '');
      if (disconnected) this.connectedDevice = undefined;
      return disconnected;
    },
  };

  readonly QueryDeviceData = {
    queryDeviceBasicInfo: () =>
      this.#ask('queryDeviceBasicInfo', undefined, (data) =>
        DeviceBasicInfo.fromJson(strictly.map(data, 'queryDeviceBasicInfo')),
      ),
  };

  readonly HealthData = {
    queryDeviceHealthData: <Type extends number>(type: Type) =>
      this.#ask('queryDeviceHealthData', type, (data, code) => {
        const record = healthRecords[type as keyof HealthRecords];
        if (code !== 0 || !record) return [];
        const items = strictly.list(data, 'queryDeviceHealthData');
        return items.map(
          (item) => record.fromJson(strictly.map(item, 'health record')) as HealthRecord<Type>,
        );
      }),
  };

  readonly AppControl = {
    realTimeDataUpload: () =>
      this.#ask('realTimeDataUpload', [true, DeviceRealTimeDataType.indexOf('step')], (data) =>
        strictly.text(data, 'realTimeDataUpload'),
      ),

    appControlMeasureHealthData: (kind: DeviceAppControlMeasureHealthDataType) =>
      this.#ask(
        'appControlMeasureHealthData',
        [1, DeviceAppControlMeasureHealthDataType.indexOf(kind)],
        (data) => strictly.text(data, 'appControlMeasureHealthData'),
      ),
  };

  readonly SetDeviceData = {
    setDeviceHealthMonitoringMode: () => this.#ask('setDeviceHealthMonitoringMode', [1, 2], () => undefined),
  };

  async getDeviceFeature(device: BluetoothDevice) {
    try {
      const { data } = await this.#ask('getDeviceFeature', undefined, (flags, code) =>
        code === 0 ? DeviceFeature.fromJson(flags) : undefined,
      );
      if (data) device.deviceFeature = data;
      return data;
    } catch (error) {
      printDebug(`获取设备功能失败: ${error}`);
    }
  }

  /** Chips that are missing in `DeviceMcuPlatform` count as its first entry. */
  queryDeviceMCU() {
    return this.#ask('queryDeviceMCU', undefined, (data): DeviceMcuPlatform => {
      const position = strictly.integer(data ?? 0, 'queryDeviceMCU');
      if (position < 0) throw new RangeError('queryDeviceMCU is out of range');
      return DeviceMcuPlatform[position] ?? DeviceMcuPlatform[0];
    });
  }

  queryDeviceModel() {
    return this.#ask('queryDeviceModel', undefined, (data) => strictly.text(data ?? '', 'queryDeviceModel'));
  }

  async #ask<T>(
    method: string,
    argument: unknown,
    read: (data: unknown, code: number) => T,
  ): Promise<PluginResponse<T>> {
    const reply = strictly.map(await this.#channel.invoke(method, argument), method);
    const code = strictly.integer(reply.code, `code of ${method}`);
    return { code, data: read(reply.data, code) };
  }

  async #switch(method: string, argument: string) {
    const done = await this.#channel.invoke(method, argument);
    return isNone(done) ? undefined : strictly.boolean(done, method);
  }

  #followLink(event: Json) {
    const state = strictly.integer(event.bluetoothStateChange, 'bluetoothStateChange');
    printDebug(`===== onListening connectState ==== ${state}`);
    if (state !== ringConnected) return;
    const device = BluetoothDevice.fromJson(strictly.map(event.deviceInfo, 'deviceInfo'));
    this.#channel.invoke('clearQueue');
    this.connectedDevice = device;
    this.#queryDeviceInfoAfterConnect(device);
  }

  async #queryDeviceInfoAfterConnect(device: BluetoothDevice) {
    // The ring needs a moment after connecting.
    await wait(600);
    await this.getDeviceFeature(device);
    await this.queryDeviceMCU();
    await this.queryDeviceModel();
  }
}

const isNone = (value: unknown) => value === null || value === undefined;
