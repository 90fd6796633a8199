import type { BleCentral, BleCharacteristic, BleLink, BleSighting } from '@/platform/ble_central';
import { clock, wait } from '@/platform/clock';
import { RuzBleProtocol } from './src/ruz_ble_protocol';

type Course = 'complete' | 'noisy' | 'aborted' | 'lost';

const uuid = (short: string) => `0000${short}-0000-1000-8000-00805f9b34fb`;
const characteristic = (short: string, writable: boolean, notifies: boolean): BleCharacteristic => ({
  uuid: uuid(short),
  service: uuid('fff0'),
  writable,
  notifies,
});

/** A frame from the device: type, length and whatever follows. */
function frame(...content: number[]) {
  const bytes = new Uint8Array(RuzBleProtocol.frameSize).fill(0xa5);
  bytes.set([RuzBleProtocol.header, ...content]);
  bytes[61] = bytes.subarray(0, 61).reduce((sum, byte) => sum + byte, 0);
  bytes[62] = 0x55;
  return bytes;
}

export const controlFrame = (code: 1 | 2 | 3) => frame(0x40, 0x02, code, 0xff - code);

export function waveFrame(channel: number, index: number, total: number, pulseRate = 72) {
  const metrics = new DataView(new ArrayBuffer(38));
  const words = [
    1250 + channel * 300,
    pulseRate,
    0,
    0,
    8600 + index * 20,
    6100,
    5200,
    4300,
    900,
    110,
    340,
    410,
    830,
    160,
  ];
  words.forEach((word, place) => {
    metrics.setUint16(place * 2, word, true);
  });
  metrics.setFloat32(4, 182.5, true);
  metrics.setFloat32(28, 0.37, true);
  metrics.setUint32(32, 51_200 + index, true);
  metrics.setUint16(36, 4200, true);
  return frame(0x20, 0x29, channel, index, total, ...new Uint8Array(metrics.buffer));
}

/** Simulates a pulse-diagnosis device. `course` says how its measurements go. */
export class SimulatedPulseDevice implements BleLink {
  #lost?: () => void;
  #heard?: (bytes: Uint8Array) => void;
  #isSetUp = false;
  #isEnabled = false;
  #measurement?: symbol;

  constructor(
    readonly id: string,
    readonly name: string,
    private readonly course: Course = 'complete',
  ) {}

  open(lost: () => void) {
    this.#lost = lost;
  }

  async characteristics() {
    return [
      characteristic('fff1', false, true),
      characteristic('fff2', true, false),
      characteristic('fff3', true, true),
    ];
  }

  async read() {
    return new Uint8Array();
  }

  async write({ uuid }: BleCharacteristic, bytes: Uint8Array) {
    if (uuid.includes('fff3')) this.#isSetUp = bytes.join() === '7,0,5,0,0,1,1,2';
    else if (this.#isSetUp && RuzBleProtocol.checkFrame(bytes)) this.#obey(bytes[3]);
  }

  writeWithoutResponse(to: BleCharacteristic, bytes: Uint8Array) {
    return this.write(to, bytes);
  }

  async listen({ uuid }: BleCharacteristic, heard: (bytes: Uint8Array) => void) {
    if (uuid.includes('fff3')) this.#heard = heard;
  }

  async requestMtu(size: number) {
    return size;
  }

  async disconnect() {
    this.#measurement = undefined;
    this.#heard = undefined;
    this.#isSetUp = false;
    this.#isEnabled = false;
    this.#lost?.();
    this.#lost = undefined;
  }

  /** Sends the bytes in a single notification. */
  notify(bytes: Uint8Array) {
    this.#heard?.(bytes);
  }

  #obey(command?: number) {
    if (command === 0x0a) this.#isEnabled = true;
    if (command === 0x01 && this.#isEnabled) this.#measure();
    if (command === 0x02 && this.#measurement) {
      this.#measurement = undefined;
      this.#send(controlFrame(3));
    }
  }

  async #measure() {
    const measurement = Symbol();
    this.#measurement = measurement;
    const goesOn = async (ms: number) => {
      await wait(ms);
      return this.#measurement === measurement;
    };

    this.#send(controlFrame(1));
    if (!(await goesOn(4000))) return;
    if (this.course === 'aborted') {
      this.#send(controlFrame(3));
      return;
    }
    for (const channel of [0, 1, 2])
      for (let index = 1; index <= 10; index++) {
        if (this.course === 'lost' && channel === 1) {
          this.disconnect();
          return;
        }
        this.#send(waveFrame(channel, index, 10, 70 + (index % 4)));
        if (!(await goesOn(40))) return;
      }
    this.#measurement = undefined;
    this.#send(controlFrame(2));
  }

  #send(bytes: Uint8Array) {
    if (this.course !== 'noisy') {
      this.notify(bytes);
      return;
    }
    const noisy = Uint8Array.of(0x12, 0xaa, 0x34, ...bytes);
    for (let start = 0; start < noisy.length; start += 20) this.notify(noisy.subarray(start, start + 20));
  }
}

/** Stands in for the phone's Bluetooth where there is no device to try a measurement with. */
export class SimulatedPulseDevices implements BleCentral {
  constructor(
    private readonly devices = [
      new SimulatedPulseDevice('D0:5F:B8:00:00:01', 'MV 脉诊仪'),
      new SimulatedPulseDevice('D0:5F:B8:00:00:02', 'MV 脉诊仪（信号干扰）', 'noisy'),
      new SimulatedPulseDevice('D0:5F:B8:00:00:03', 'MV 脉诊仪（测量中止）', 'aborted'),
      new SimulatedPulseDevice('D0:5F:B8:00:00:04', 'MV 脉诊仪（中途断开）', 'lost'),
    ],
  ) {}

  async scan(_services: string[], seen: (sighting: BleSighting) => void) {
    const stop = clock.every(500, () => {
      for (const { id, name } of this.devices) seen({ deviceId: id, name, rssi: -52 });
    });
    return async () => stop();
  }

  async connect(deviceId: string, _timeout: number, lost: () => void) {
    const device = this.devices.find(({ id }) => id === deviceId);
    await wait(300);
    if (!device) throw new Error(`There is no device ${deviceId}`);
    device.open(lost);
    return device;
  }
}
