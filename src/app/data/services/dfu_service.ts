import { autorun, makeAutoObservable } from 'mobx';
import { services } from '@/app/core/services';
import { DioHttp } from '@/app/core/utils/dio_http';
import { type Int64, type Json, parseInt64 } from '@/app/core/utils/json_value';
import { toast } from '@/app/core/widgets/toast';
import { clock, wait } from '@/platform/clock';
import { preferences } from '@/platform/preferences';
import { linked, RingProductPlugin } from '@/ring_product_plugin/ring_product_plugin';
import {
  type BluetoothDevice,
  DeviceAppControlMeasureHealthDataType,
  type DeviceBasicInfo,
  strictly,
} from '@/ring_product_plugin/ring_product_plugin_data_type';
import { printDebug } from './logger_service';
import { TokenService } from './token_service';

const measureEvery = 600_000;

interface ConnectOptions {
  /** The family member who wears this ring; its readings are filed under them from now on. */
  relativeId: Int64 | undefined;
  suppressFailureToast?: boolean;
}

/**
 * The app's one owner of the smart ring: links it, has it measure every ten minutes and uploads the readings.
 * Without a ring plugin on the phone every operation answers undefined.
 */
export class DfuService {
  pluginAvailable = false;
  /** What the device pages' connection label shows; goes off as soon as a disconnect is asked for. */
  connectionStatusVisible = false;
  deviceBasicInfo?: DeviceBasicInfo = undefined;
  deviceRealStep: Json = {};

  private connected = false;
  private member?: Int64 = undefined;
  #ring: RingProductPlugin;
  #lastRing?: string;
  #stopMeasuring?: () => void;

  constructor(ring = new RingProductPlugin()) {
    this.#ring = ring;
    makeAutoObservable(this);
  }

  static get to() {
    return services.find(DfuService);
  }

  get isConnect() {
    return this.connected;
  }

  set isConnect(connected: boolean) {
    this.connected = connected;
    this.connectionStatusVisible = connected;
    preferences.set('isConnect', String(connected));
  }

  /** The family member whose readings the ring takes. */
  get relativeId(): Int64 | undefined {
    return this.member;
  }

  set relativeId(id: Int64 | undefined) {
    this.member = id && id > 0 ? id : undefined;
    preferences.set('dfu_relative_id', String(this.member ?? 0));
  }

  async init() {
    try {
      this.relativeId = parseInt64(preferences.get('dfu_relative_id') ?? '');
      // The next resident to sign in on this phone must not go on filing readings under this one's family.
      autorun(() => {
        if (!TokenService.isSignedIn) this.relativeId = undefined;
      });
      await this.#ring.BleInit.initPlugin();
      this.isConnect = false;
      this.pluginAvailable = true;
      this.listenBluetoothState();
      this.getConnectState();
      printDebug('DfuService init success ==== pluginAvailable=true');
    } catch (error) {
      this.pluginAvailable = false;
      printSkipped('DfuService init', error);
    }
    return this;
  }

  listenBluetoothState() {
    if (!this.ensurePluginReady('listenBluetoothState')) return;
    this.#ring.BleInit.onListening((event) => {
      if ('bluetoothStateChange' in event) {
        const state = strictly.integer(event.bluetoothStateChange, 'bluetoothStateChange');
        if (state === linked) this.onConnected();
        else this.onDisconnected();
      }
      if ('deviceRealStep' in event)
        this.deviceRealStep = strictly.map(event.deviceRealStep, 'deviceRealStep');
    });
  }

  /** The link state as the phone sees it; 2 is connected. */
  async getConnectState() {
    if (!this.ensurePluginReady('getConnectState')) return undefined;
    const state = await this.#ring.BleInit.getBluetoothState();
    const { connectedDevice } = this.#ring;
    this.isConnect = state === linked || connectedDevice !== undefined || (state === 1 && this.isConnect);
    if (!this.isConnect) this.deviceBasicInfo = undefined;
    return state;
  }

  /** `time` is in seconds. */
  async scanDevice({ time = 3 } = {}) {
    if (!this.ensurePluginReady('scanDevice')) return undefined;
    return this.#ring.BleInit.scanDevice(time);
  }

  async connectDevice(device: BluetoothDevice, { relativeId, suppressFailureToast }: ConnectOptions) {
    if (!this.ensurePluginReady('connectDevice')) return undefined;
    const connected = await this.#ring.BleInit.connectDevice(device);
    if (connected) {
      this.relativeId = relativeId;
      this.isConnect = true;
    } else if (!suppressFailureToast) {
      toast(`连接失败:${connected ?? null}`);
    }
    return connected;
  }

  async disconnectDevice() {
    if (!this.ensurePluginReady('disconnectDevice')) return undefined;
    this.connectionStatusVisible = false;
    try {
      const disconnected = await this.#ring.BleInit.disconnectDevice();
      if (disconnected) {
        this.isConnect = false;
        this.deviceBasicInfo = undefined;
      }
      return disconnected;
    } finally {
      this.connectionStatusVisible = this.isConnect;
    }
  }

  async getDeviceInfo() {
    if (!this.ensurePluginReady('getDeviceInfo')) return undefined;
    const { code, data } = await this.#ring.QueryDeviceData.queryDeviceBasicInfo();
    if (code !== 0) return undefined;
    this.deviceBasicInfo = data;
    return data;
  }

  /** Uploads the latest readings that the ring has stored. A failed upload is not repeated; the next one is near. */
  async getHealthData() {
    if (!this.ensurePluginReady('getHealthData')) return;
    const ring = this.#ring.connectedDevice;
    if (!this.isConnect || !ring || !TokenService.isSignedIn) return;
    try {
      const [combined, bloodPressure, heartRate] = await Promise.all([
        this.latestRecord(4),
        this.latestRecord(3),
        this.latestRecord(2),
      ]);
      // Another ring may have taken this one's place, with another wearer.
      if (!this.isConnect || this.#ring.connectedDevice?.macAddress !== ring.macAddress) return;
      if (!combined && !bloodPressure && !heartRate) return;
      await DioHttp.post('health/front/health/data/upload', {
        data: {
          imei: ring.macAddress.trim(),
          relativeId: this.relativeId ?? 0,
          startTime: combined?.startTimeStamp ?? 0,
          heartRate: heartRate?.heartRate ?? 0,
          oxygen: combined?.bloodOxygen ?? 0,
          dbp: bloodPressure?.diastolicBloodPressure ?? 0,
          sbp: bloodPressure?.systolicBloodPressure ?? 0,
          bloodSugar: combined ? realText(combined.bloodGlucose) : '0',
          temperature:
            combined && combined.temperature !== notMeasured ? realText(combined.temperature) : '0',
          pedometer: String(this.deviceRealStep.step ?? 0),
        },
      });
    } catch (error) {
      printSkipped('getHealthData', error);
    }
  }

  private onConnected() {
    const ring = this.#ring.connectedDevice?.macAddress;
    // Another ring may be somebody else's. The same one doesn't repeat its steps after a short loss.
    if (ring !== this.#lastRing) this.deviceRealStep = {};
    this.#lastRing = ring;
    this.#ring.AppControl.realTimeDataUpload();
    this.#ring.SetDeviceData.setDeviceHealthMonitoringMode();
    this.#stopMeasuring?.();
    this.#stopMeasuring = clock.every(measureEvery, () => {
      if (this.isConnect && this.#ring.connectedDevice) this.measureHealthData();
      else this.#stopMeasuring?.();
    });
    this.isConnect = true;
    this.readBasicInfoSoon();
  }

  private onDisconnected() {
    this.isConnect = false;
    this.#ring.connectedDevice = undefined;
    this.deviceBasicInfo = undefined;
    this.#stopMeasuring?.();
  }

  private async readBasicInfoSoon() {
    await wait(400);
    const { code, data } = await this.#ring.QueryDeviceData.queryDeviceBasicInfo();
    if (this.isConnect && code === 0) this.deviceBasicInfo = data;
  }

  private async measureHealthData() {
    try {
      const { appControlMeasureHealthData } = this.#ring.AppControl;
      await Promise.all(DeviceAppControlMeasureHealthDataType.map(appControlMeasureHealthData));
      await this.getHealthData();
    } catch (error) {
      printSkipped('measureHealthData', error);
    }
  }

  private async latestRecord<Type extends number>(type: Type) {
    try {
      const { data } = await this.#ring.HealthData.queryDeviceHealthData(type);
      printDebug(`queryDeviceHealthData type=${type} records=${data.length}`);
      return data.at(-1);
    } catch (error) {
      printSkipped(`queryDeviceHealthData type=${type}`, error);
      return undefined;
    }
  }

  private ensurePluginReady(operation: string) {
    if (!this.pluginAvailable) printDebug(`DfuService ${operation} skipped ==== plugin unavailable`);
    return this.pluginAvailable;
  }
}

/** The ring's temperature when it has taken none. */
const notMeasured = 0.15;

/** The server expects reals to show their fraction: "5.0". */
const realText = (value: number) => (Number.isInteger(value) ? value.toFixed(1) : String(value));

const printSkipped = (operation: string, error: unknown) =>
  printDebug(`${operation} skipped ==== ${error instanceof Error ? error.stack : error}`);
