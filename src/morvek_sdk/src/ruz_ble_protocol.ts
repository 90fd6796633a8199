/*
 * Turns command names into frames for the device, and turns the frames it sends back into typed
 * records. Outgoing, a name passes through the aliases and the command table, whose entry supplies
 * the leading bytes, parameters and filler, and the checksum is added last. Incoming, the bytes
 * must pass `checkFrame` before they are decoded, because decoding doesn't look at the checksum or
 * the trailer again. Nothing is remembered between calls, so putting split chunks together and
 * tracking measurements is left to the callers.
 */
import type { RuzBleFrameGroup, RuzBleParsedFrame, RuzPulseMetrics } from './ruz_ble_models';

/**
 * The frames of the pulse-diagnosis device, 63 bytes in both directions:
 * 0xAA, type, length, command, second command byte, 56 bytes of parameters and filler, checksum, 0x55.
 */
const frameSize = 63;
const header = 0xaa;
const trailer = 0x55;
const filler = 0xa5;

type Params = Readonly<Record<string, ArrayLike<number> | undefined>>;

interface Command {
  /** Type, length, command and second command byte. */
  head: [number, number, number, number];
  /** Filler bytes after the parameters. */
  fill?: number;
  /**
   * Returns the parameter bytes. Their number and `fill` must add up to 56, or the frame doesn't
   * come out at 63 bytes.
   */
  body?: (params: Params) => number[];
}

const commands = new Map<string, Command>([
  ['powerOn', { head: [0x30, 0x02, 0x06, 0xf9] }],
  ['powerOff', { head: [0x30, 0x02, 0x07, 0xf8] }],
  ['startMeasure', { head: [0x30, 0x02, 0x01, 0xfe] }],
  ['stopMeasure', { head: [0x30, 0x02, 0x02, 0xfd] }],
  // For both hands, the device wants 0xFE as the second command byte, not the complement of the first as elsewhere.
  ['leftHand', { head: [0x30, 0x02, 0x03, 0xfe] }],
  ['rightHand', { head: [0x30, 0x02, 0x04, 0xfe] }],
  ['halfAuto', { head: [0x30, 0x02, 0x05, 0xfa] }],
  ['deviceDisable', { head: [0x30, 0x02, 0x09, 0xf6] }],
  ['deviceEnable', { head: [0x30, 0x02, 0x0a, 0xf5] }],
  ['dynamicPressure', { head: [0x30, 0x02, 0x0b, 0xf4] }],
  ['requestVersion', { head: [0x50, 0x02, 0x09, 0xf6] }],
  ['requestId', { head: [0x50, 0x02, 0x07, 0xf8] }],
  ['requestUpdate', { head: [0x50, 0x02, 0x01, 0xfe] }],
  [
    'retryData',
    {
      head: [0x30, 0x11, 0x0b, 0xf4],
      fill: 41,
      // With 41 filler bytes, the list has to hold 15 bytes.
      body: (params) => byteList(params, 'missingFrames', 'payload'),
    },
  ],
  [
    'requestHand',
    {
      head: [0x50, 0x0b, 0x03, 0xfc],
      fill: 41,
      // The five fixed bytes leave room for 10 from the three lists together, in this order.
      body: (params) => [
        ...byteList(params, 'dataFrameTotal', 'dateFrameTotol'),
        ...byteList(params, 'codeCheckSum'),
        0x02,
        0x00,
        0x02,
        0x02,
        0x02,
        ...byteList(params, 'firmwareId', 'firmwareID'),
      ],
    },
  ],
  ['pressure', { head: [0x80, 0x06, 0x04, 0xfb], fill: 52, body: (params) => byteList(params, 'pressure') }],
  [
    'readSerialNumber',
    { head: [0x80, 0x10, 0x09, 0xf6], fill: 42, body: (params) => byteList(params, 'randomCode', 'payload') },
  ],
]);

/**
 * Looked up once, so an alias must name an entry of `commands` and not another alias. The digits
 * aren't command bytes throughout: '6' gives `requestUpdate`, while byte 0x06 belongs to
 * `powerOn`.
 */
const aliases = new Map([
  ['open', 'powerOn'],
  ['close', 'powerOff'],
  ['1', 'startMeasure'],
  ['2', 'stopMeasure'],
  ['3', 'leftHand'],
  ['4', 'rightHand'],
  ['5', 'halfAuto'],
  ['6', 'requestUpdate'],
  ['disable', 'deviceDisable'],
  ['enable', 'deviceEnable'],
  ['versionNumber', 'requestVersion'],
  ['IDNumber', 'requestId'],
]);

/**
 * Reads `key`, or `alias` if `key` is null or undefined; an empty list under `key` still wins.
 * Errors name `key` even when the value came from the alias.
 */
function byteList(params: Params, key: string, alias = key): number[] {
  const value = params[key] ?? params[alias];
  if (!Array.isArray(value) && !(value instanceof Uint8Array)) throw new Error(`${key} must be a byte array`);
  return Array.from(value, (element) => {
    if (typeof element !== 'number') throw new TypeError(`${key} must hold numbers only`);
    // Keeps the low eight bits, so 256 becomes 0 and -1 becomes 255.
    return element & 0xff;
  });
}

/**
 * Leaves out the last two places of a full frame, so it gives the same sum before they are
 * appended and when a received frame is checked. For `startMeasure`, the first five bytes add up
 * to 475 and the 56 fillers to 9240; 9715 % 256 is 243, or 0xF3.
 */
const checksum = (frame: ArrayLike<number>) =>
  Array.from(frame)
    .slice(0, frameSize - 2)
    .reduce((sum, byte) => sum + byte, 0) % 256;

function buildCommandFrame(command: string, params: Params = {}): Uint8Array {
  const name = command.trim();
  // Part of a firmware file, which goes out as it is.
  if (name === 'dataFrame') return Uint8Array.from(byteList(params, 'dataFrame'));
  const known = commands.get(aliases.get(name) ?? name);
  if (!known) throw new Error(`Unsupported command: ${command}`);
  const { head, body, fill = 56 } = known;
  const frame = [header, ...head, ...(body?.(params) ?? []), ...Array<number>(fill).fill(filler)];
  return Uint8Array.of(...frame, checksum(frame), trailer);
}

/**
 * Looks only at the first 63 bytes, so the client can pass its whole buffer with later frames
 * still behind.
 */
const checkFrame = (bytes: Uint8Array) =>
  bytes.length >= frameSize &&
  bytes[0] === header &&
  bytes[frameSize - 1] === trailer &&
  bytes[frameSize - 2] === checksum(bytes);

const isPulseWaveFrame = (bytes: Uint8Array) => bytes[1] === 0x20;

function decodeCommonFrame(frame: Uint8Array): RuzBleParsedFrame {
  // A copy, because the caller may pass a window into a larger receive buffer.
  const bytes = frame.slice();
  if (isPulseWaveFrame(bytes)) {
    const [, , , channel, frameIndex, frameTotal] = bytes;
    const metrics = parsePulseCharacteristic(bytes);
    return { kind: 'pulse-wave', bytes, channel, frameIndex, frameTotal, metrics };
  }
  // Versions and ids reach up to byte 8. A short pulse-wave frame throws instead, in
  // `parsePulseCharacteristic`.
  if (bytes.length < 9) return { kind: 'unknown', bytes };
  const [, type, , code] = bytes;
  if (type === 0x40) return { kind: 'control', bytes, controlCode: code };
  if (type !== 0x80) return { kind: 'unknown', bytes };
  switch (code) {
    case 0x10:
      return { kind: 'version', bytes, version: bytes.subarray(5, 9).join('.') };
    case 0x08:
      return { kind: 'upgrade-id', bytes, upgradeId: [...bytes.subarray(5, 9)] };
    case 0x02:
      return { kind: 'upgrade-request-ack', bytes };
    case 0x04:
      // Low byte first: 0x2C 0x01 is frame 300.
      return { kind: 'upgrade-next-frame', bytes, nextUpgradeFrame: view(bytes).getUint16(5, true) };
    case 0x05:
      return { kind: 'upgrade-complete', bytes };
    case 0x06:
      return { kind: 'upgrade-error', bytes };
    default:
      return { kind: 'unknown', bytes };
  }
}

/**
 * The offset matters for a subarray: without it, reading would start at the beginning of the
 * shared buffer.
 */
const view = (bytes: Uint8Array) => new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);

function parsePulseCharacteristic(bytes: Uint8Array): RuzPulseMetrics {
  // The last value read, `t6`, takes bytes 42 and 43.
  if (bytes.length < 44) throw new Error('Pulse characteristic frame length must be at least 44 bytes');
  const data = view(bytes);
  const whole = (offset: number) => data.getUint16(offset, true);
  // Two bytes holding 300 give 3.
  const hundredths = (offset: number) => whole(offset) / 100;
  return {
    pos: hundredths(6),
    freq: whole(8),
    peak: hundredths(14),
    slop: data.getFloat32(10, true) / 100,
    h1: hundredths(14),
    h2: hundredths(16),
    h3: hundredths(18),
    h4: hundredths(20),
    h5: hundredths(22),
    t1: whole(24),
    t4: whole(26),
    t5: whole(28),
    t: whole(30),
    w: whole(32),
    asValue: data.getFloat32(34, true),
    ad: data.getUint32(38, true),
    t6: hundredths(42),
  };
}

/** Whether any channel of a batch lacks frames of its series. */
const hasMissingPulseWaveFrames = (groups: ReadonlyMap<number, RuzBleFrameGroup>) =>
  [...groups.values()].some(
    ({ frameIndexes, frameTotal }) =>
      frameTotal > 0 && (new Set(frameIndexes).size < frameTotal || Math.max(...frameIndexes) < frameTotal),
  );

function hexToBytes(text: string): Uint8Array {
  const digits = text.replace(/\s/g, '');
  if (digits.length % 2) throw new Error('Hex string length must be even');
  // `parseInt` would read '0g' as 0 without complaint.
  if (/[^\da-f]/i.test(digits)) throw new Error(`Not a hex string: ${text}`);
  // `match` gives null for a text without digits, which becomes an empty array.
  return Uint8Array.from(digits.match(/../g) ?? [], (pair) => Number.parseInt(pair, 16));
}

export const RuzBleProtocol = {
  frameSize,
  header,
  buildCommandFrame,
  checkFrame,
  isPulseWaveFrame,
  decodeCommonFrame,
  parsePulseCharacteristic,
  hasMissingPulseWaveFrames,
  hexToBytes,
};
