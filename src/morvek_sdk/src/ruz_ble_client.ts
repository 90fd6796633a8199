import { EventStream } from '@/app/core/utils/event_stream';
import { type BleCentral, type BleCharacteristic, type BleLink, bleCentral } from '@/platform/ble_central';
import { clock, wait } from '@/platform/clock';
import type { RuzBleConnectionInfo, RuzBleDevice } from './ruz_ble_models';
import { RuzBleProtocol } from './ruz_ble_protocol';
import { RuzMeasurementTracker } from './ruz_measurement_tracker';

const mtu = 100;
const discoveryTimeout = 30_000;
const connectionTimeout = 10_000;
const modemSetUp = RuzBleProtocol.hexToBytes('07 00 05 00 00 01 01 02');
const browserServices = ['0000fff0-0000-1000-8000-00805f9b34fb', '0000ffe0-0000-1000-8000-00805f9b34fb'];

interface Characteristics {
  write: BleCharacteristic;
  modem: BleCharacteristic;
  notify: BleCharacteristic[];
}

/** One connection, from the first attempt until it has ended. */
interface Connection {
  /** Rejects the promise of `connect`, if that is still waiting. */
  fail(reason: unknown): void;
  opening?: Promise<BleLink>;
  ready?: Characteristics & { link: BleLink };
}

/** The phone's side of the pulse-diagnosis device: finds it, connects, sends commands and tells what it answers. */
export class RuzBleClient {
  /** All devices found so far, each time one is seen. */
  readonly deviceListStream = new EventStream<RuzBleDevice[]>();
  /** The connection once it is ready, and null when there is none any more. */
  readonly connectionInfoStream = new EventStream<RuzBleConnectionInfo | null>();
  readonly errorStream = new EventStream<unknown>();
  #measurements = new RuzMeasurementTracker();
  readonly parsedFrameStream = this.#measurements.parsedFrameStream;
  readonly measurementStateStream = this.#measurements.measurementStateStream;
  readonly measurementCompletedStream = this.#measurements.measurementCompletedStream;

  #central: BleCentral;
  #found = new Map<string, RuzBleDevice>();
  /** The scan that is running or starting. Resolves with a function that stops it. */
  #scan?: Promise<(() => Promise<void>) | undefined>;
  #cancelDiscoveryTimer?: () => void;
  #connection?: Connection;
  /** Resolves when the links of all earlier connections are closed. */
  #dropped = Promise.resolve();
  #received = new Uint8Array();
  #disposed = false;

  constructor(central = bleCentral) {
    this.#central = central;
  }

  /** In the order in which they were first seen. */
  get discoveredDevices(): RuzBleDevice[] {
    return [...this.#found.values()];
  }

  /** Resolves when the scan is running. If it fails, the error is published on `errorStream`. */
  async startDiscovery() {
    this.#ensureActive();
    const scan = this.stopDiscovery()
      .then(() => {
        this.#found.clear();
        this.deviceListStream.publish([]);
        return this.#central.scan(browserServices, ({ deviceId, name, rssi }) => {
          if (!name || name === '未知设备') return;
          this.#found.set(deviceId, { id: deviceId, name, localName: name, rssi });
          this.deviceListStream.publish(this.discoveredDevices);
        });
      })
      .catch((error) => {
        this.errorStream.publish(error);
        return undefined;
      });
    this.#scan = scan;
    await scan;
    if (this.#scan === scan)
      this.#cancelDiscoveryTimer = clock.after(discoveryTimeout, () => this.stopDiscovery());
  }

  async stopDiscovery() {
    this.#cancelDiscoveryTimer?.();
    const scan = this.#scan;
    this.#scan = undefined;
    try {
      await (await scan)?.();
    } catch (error) {
      this.errorStream.publish(error);
    }
  }

  /** Fails at once when `disconnect`, `dispose` or another `connect` is called meanwhile. */
  async connect(device: RuzBleDevice): Promise<RuzBleConnectionInfo> {
    this.#ensureActive();
    if (!device.id) throw new Error('deviceId must not be empty');
    const earlierLinks = this.disconnect();
    return new Promise((resolve, reject) => {
      const connection: Connection = { fail: reject };
      this.#connection = connection;
      this.#setUp(connection, device.id, earlierLinks).then(resolve, (error) => {
        if (this.#connection === connection) this.#drop(error);
      });
    });
  }

  async disconnect() {
    this.#drop(new Error('BLE connection was closed'));
    await this.stopDiscovery();
    await this.#dropped;
  }

  async dispose() {
    if (this.#disposed) return;
    this.#disposed = true;
    await this.disconnect();
    this.deviceListStream.close();
    this.connectionInfoStream.close();
    this.errorStream.close();
    this.parsedFrameStream.close();
    this.measurementStateStream.close();
    this.measurementCompletedStream.close();
  }

  enableDevice = () => this.sendCommand('enable');
  selectLeftHand = () => this.sendCommand('leftHand');
  selectRightHand = () => this.sendCommand('rightHand');
  startMeasure = () => this.sendCommand('startMeasure');
  stopMeasure = () => this.sendCommand('stopMeasure');

  /** Resolves with the frame that was written. */
  async sendCommand(command: string): Promise<Uint8Array> {
    const { link, write } = this.#ready;
    const frame = RuzBleProtocol.buildCommandFrame(command);
    if (write.needsResponse) await link.write(write, frame);
    else await link.writeWithoutResponse(write, frame).catch(() => link.write(write, frame));
    return frame;
  }

  async setModem() {
    const { link, modem } = this.#ready;
    await link.write(modem, modemSetUp);
    await link.read(modem).catch(() => {});
  }

  /** Resolves with the size that phone and device have agreed on, or null. */
  async requestMtu(): Promise<number | null> {
    return this.#ready.link.requestMtu(mtu).catch(() => null);
  }

  get #ready() {
    if (!this.#connection?.ready) throw new Error('BLE device is not connected');
    return this.#connection.ready;
  }

  #ensureActive() {
    if (this.#disposed) throw new Error('RuzBleClient has been disposed');
  }

  async #setUp(connection: Connection, deviceId: string, earlierLinks: Promise<void>) {
    const isCurrent = () => this.#connection === connection;
    // Throws after a step if this connection has ended: another one may be using the device by then.
    const step = async <T>(work: Promise<T>): Promise<T> => {
      const result = await work;
      if (!isCurrent()) throw new Error('BLE connection was closed');
      return result;
    };

    await step(earlierLinks);
    const open = () =>
      this.#central.connect(deviceId, connectionTimeout, () => {
        if (isCurrent()) this.#end(new Error('BLE device disconnected'));
      });
    connection.opening = open().catch(async (error) => {
      // Android's first attempt often fails early, and the next one succeeds.
      if (!String(error).includes('Connection failed with status')) throw error;
      await wait(200);
      if (!isCurrent()) throw error;
      return open();
    });
    connection.opening.catch((error) => isCurrent() && this.errorStream.publish(error));
    const link = await step(connection.opening);
    const characteristics = resolveCharacteristics(await step(link.characteristics()));
    const heard = (bytes: Uint8Array) => isCurrent() && this.#receive(bytes);
    const listening = await step(
      Promise.allSettled(characteristics.notify.map((characteristic) => link.listen(characteristic, heard))),
    );
    const failures = listening.filter((result) => result.status === 'rejected');
    for (const { reason } of failures) this.errorStream.publish(reason);
    if (failures.length === listening.length) throw new Error('Unable to listen to the BLE device');

    connection.ready = { link, ...characteristics };
    await step(this.setModem());
    await step(this.requestMtu());
    const info = { deviceId };
    this.connectionInfoStream.publish(info);
    return info;
  }

  /** Ends the connection for the app: resets its state and rejects a waiting `connect`. */
  #end(reason: unknown) {
    const connection = this.#connection;
    this.#connection = undefined;
    this.#received = new Uint8Array();
    this.#measurements.reset();
    this.connectionInfoStream.publish(null);
    connection?.fail(reason);
    return connection;
  }

  /** Ends the connection and closes its link, even if that is still being opened. */
  #drop(reason: unknown) {
    const link = this.#end(reason)?.opening?.catch(() => undefined);
    this.#dropped = this.#dropped
      .then(async () => (await link)?.disconnect())
      .catch((error) => this.errorStream.publish(error));
  }

  /** Finds the frames in the received bytes: they may be split or joined, with noise between them. */
  #receive(chunk: Uint8Array) {
    let bytes = Uint8Array.of(...this.#received, ...chunk);
    for (;;) {
      const start = bytes.indexOf(RuzBleProtocol.header);
      bytes = start < 0 ? new Uint8Array() : bytes.subarray(start);
      if (bytes.length < RuzBleProtocol.frameSize) break;
      const isFrame = RuzBleProtocol.checkFrame(bytes);
      if (isFrame) this.#measurements.handleFrame(bytes.subarray(0, RuzBleProtocol.frameSize));
      bytes = bytes.subarray(isFrame ? RuzBleProtocol.frameSize : 1);
    }
    this.#received = bytes;
  }
}

function resolveCharacteristics(all: BleCharacteristic[]): Characteristics {
  const matches = ({ uuid }: BleCharacteristic, part: string) => uuid.toUpperCase().includes(part);
  const write = all.find((each) => each.writable && matches(each, 'FFF2'));
  const modem = all.find((each) => each.writable && matches(each, 'FFF3'));
  const notify = all.filter(
    (each) => each.notifies && ['FFF3', 'FFF1', 'FFE1'].some((part) => matches(each, part)),
  );
  if (!write || !modem || notify.length === 0)
    throw new Error('Unable to resolve RUZ BLE service or characteristics');
  return { write, modem, notify };
}
