/*
 * Pins the byte format spoken with the pulse device, in both directions. Commands are built and
 * compared as hex text, and received frames are written as hex and decoded into objects. A last
 * table covers the check for gaps in a series of wave frames. The protocol's functions are static
 * and keep no state, so each case stands alone.
 */
import { expect, test } from 'vitest';
import { RuzBleProtocol } from '@/morvek_sdk/src/ruz_ble_protocol';

/**
 * Taken off the class and called bare, so it must not depend on `this`; the same holds for
 * `buildCommandFrame` below.
 */
const bytes = RuzBleProtocol.hexToBytes;
const hex = (frame: Uint8Array) => Buffer.from(frame).toString('hex');
const filler = (count: number) => 'a5'.repeat(count);

// A regular frame has 63 bytes: content padded with a5 up to 61, then the checksum and 55. The
// checksum is the low byte of the sum: for startMeasure the head adds up to 475 and the 56 fillers
// to 9240, and 9715 mod 256 is 243, or f3. Pressures are cut to a byte, so 1.9 becomes 01, 256
// becomes 00 and -1 becomes ff. A dataFrame is passed on without head or padding.
test('builds the frame of each command', () => {
  const frames: [string, Record<string, number[]>, string][] = [
    ['startMeasure', {}, `aa300201fe${filler(56)}f355`],
    [' 1 ', {}, `aa300201fe${filler(56)}f355`],
    ['stopMeasure', {}, `aa300202fd${filler(56)}f355`],
    ['3', {}, `aa300203fe${filler(56)}f555`],
    ['4', {}, `aa300204fe${filler(56)}f655`],
    ['enable', {}, `aa30020af5${filler(56)}f355`],
    ['pressure', { pressure: [1.9, 256, -1, 4] }, `aa800604fb0100ff04${filler(52)}b755`],
    // Longer than a frame: the checksum still covers the first 61 bytes.
    ['pressure', { pressure: [1, 2, 3, 4, 5] }, `aa800604fb0102030405${filler(52)}1d55`],
    [
      'requestHand',
      { dateFrameTotol: [1, 2], codeCheckSum: [3, 4, 5, 6], firmwareID: [7, 8, 9, 10] },
      `aa500b03fc01020304050602000202020708090a${filler(41)}b055`,
    ],
    ['dataFrame', { dataFrame: [1, 2, 3] }, '010203'],
  ];
  for (const [command, params, frame] of frames)
    expect(hex(RuzBleProtocol.buildCommandFrame(command, params)), command).toBe(frame);
});

test('invalid commands and parameters throw', () => {
  const { buildCommandFrame } = RuzBleProtocol;
  expect(() => buildCommandFrame('Start')).toThrow('Unsupported command: Start');
  // Every plain object inherits `constructor`, so a bare property lookup would find something and
  // accept this name.
  expect(() => buildCommandFrame('constructor')).toThrow('Unsupported command: constructor');
  expect(() => buildCommandFrame('pressure')).toThrow('pressure must be a byte array');
  expect(() => bytes('070')).toThrow('Hex string length must be even');
  expect(() => bytes('0G')).toThrow();
});

test('a pulse-wave frame carries its place in the series and the pulse characteristics', () => {
  // Numbers are little-endian: d204 is 0x04d2, 1234, and gives a `pos` of 12.34, while 9600 is 150
  // and gives 1.5. 000080bf is a 32-bit float, -1. The byte before 55 does not match the sum, so
  // decoding does not verify the checksum.
  const frame = bytes(
    `aa 20 29 01 02 0a  d204 4800 0000803f 1027 e803 6400 0a00 0100
     0101 0200 0300 3e03 ffff 000080bf ffffffff 9600 ${filler(17)} 00 55`,
  );
  const { kind, channel, frameIndex, frameTotal, metrics } = RuzBleProtocol.decodeCommonFrame(frame);
  expect([kind, channel, frameIndex, frameTotal]).toEqual(['pulse-wave', 1, 2, 10]);
  // The server expects the names in this order.
  expect(Object.entries(metrics ?? {})).toEqual([
    ['pos', 12.34],
    ['freq', 72],
    ['peak', 100],
    ['slop', 0.01],
    ['h1', 100],
    ['h2', 10],
    ['h3', 1],
    ['h4', 0.1],
    ['h5', 0.01],
    ['t1', 257],
    ['t4', 2],
    ['t5', 3],
    ['t', 830],
    ['w', 65535],
    ['asValue', -1],
    ['ad', 4294967295],
    ['t6', 1.5],
  ]);
});

// Code 03 means control under type 40 but is unknown under type 80, so both bytes count. The next
// frame number is little-endian: 02 01 is 1 * 256 + 2 = 258. Four bytes are too short to be
// recognised.
test('the other frames are told apart by type and code', () => {
  const frames: [string, object][] = [
    ['aa 40 02 03 fc a5 a5 a5 a5', { kind: 'control', controlCode: 3 }],
    ['aa 80 02 10 ef 01 00 03 0c', { kind: 'version', version: '1.0.3.12' }],
    ['aa 80 02 08 f7 01 02 03 ff', { kind: 'upgrade-id', upgradeId: [1, 2, 3, 255] }],
    ['aa 80 02 04 fb 02 01 a5 a5', { kind: 'upgrade-next-frame', nextUpgradeFrame: 258 }],
    ['aa 80 02 03 fc a5 a5 a5 a5', { kind: 'unknown' }],
    ['aa 40 02 01', { kind: 'unknown' }],
  ];
  for (const [frame, decoded] of frames)
    expect(RuzBleProtocol.decodeCommonFrame(bytes(frame))).toEqual({ ...decoded, bytes: bytes(frame) });
});

// Indexes count from 1, so 0, 1, 2 of 3 lacks the 3. Repeated indexes do no harm, and a total of 0
// needs no frames.
test('a series is complete with every index up to its total', () => {
  const series: [number[], number, boolean][] = [
    [[1, 2, 2, 3], 3, false],
    [[1, 3], 3, true],
    [[0, 1, 2], 3, true],
    [[], 3, true],
    [[], 0, false],
  ];
  for (const [frameIndexes, frameTotal, missing] of series)
    expect(
      RuzBleProtocol.hasMissingPulseWaveFrames(new Map([[0, { frameIndexes, frameTotal }]])),
      `${frameIndexes} of ${frameTotal}`,
    ).toBe(missing);
});
