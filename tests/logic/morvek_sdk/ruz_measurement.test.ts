/*
 * Follows a measurement from raw device frames to the finished report payload. Frames sent with
 * `device.notify` pass through the client, which groups them into numbered measurements and emits
 * stages, waves and completions; the measurement service turns a completion into a draft.
 * Listeners have to be in place before the first frame is sent. The clock is stopped, and because
 * a wave upload only counts as finished after a quiet second, the tests advance time to let it
 * end.
 */
import { beforeEach, expect, test } from 'vitest';
import { controlFrame, SimulatedPulseDevice, waveFrame } from '@/morvek_sdk/simulated_pulse_devices';
import type { RuzBleClient } from '@/morvek_sdk/src/ruz_ble_client';
import {
  type RuzMeasurementDraftCompletedEvent,
  RuzMeasurementService,
} from '@/morvek_sdk/src/ruz_measurement_service';
import { time } from '../time.ts';
import { after, connectedClient, makeClient, sighted } from './pulse_device.ts';

beforeEach(() => {
  time.stop();
});

/** Records the events of all streams in the order in which they are emitted. */
function watch(client: RuzBleClient) {
  const heard: string[] = [];
  client.measurementCompletedStream.listen(({ state }) => heard.push(`${state.measurementId} complete`));
  client.parsedFrameStream.listen(
    ({ kind, measurementId, frameIndex }) =>
      kind === 'pulse-wave' && heard.push(`${measurementId} wave ${frameIndex}`),
  );
  client.measurementStateStream.listen(({ measurementId, stage }) => heard.push(`${measurementId} ${stage}`));
  return heard;
}

const start = controlFrame(1);
const end = controlFrame(2);
const abort = controlFrame(3);
/**
 * The arguments are channel, index within the series and number of frames in it, so these two make
 * up a complete series on channel 0.
 */
const waves = [waveFrame(0, 1, 2), waveFrame(0, 2, 2)];

// Numbers are pauses in milliseconds.
const courses: [string, (Uint8Array | number)[], string[]][] = [
  [
    'the end is reported after the upload',
    [start, ...waves, 2000, end, 5000],
    ['1 measuring', '1 wave 1', '1 wave 2', '1 measuring', '1 completed', '1 complete'],
  ],
  [
    'the end is reported before the upload',
    [start, end, ...waves, 5000],
    ['1 measuring', '1 waitingForPulseWaveUpload', '1 wave 1', '1 wave 2', '1 completed', '1 complete'],
  ],
  [
    'the end is reported while a second burst comes in',
    [start, waveFrame(0, 1, 2), 2000, waveFrame(0, 2, 2), end, 5000],
    [
      '1 measuring',
      '1 wave 1',
      '1 measuring',
      '1 waitingForPulseWaveUpload',
      '1 wave 2',
      '1 completed',
      '1 complete',
    ],
  ],
  [
    'the next measurement starts within a second of the upload',
    [start, end, ...waves, 500, start, 5000],
    [
      '1 measuring',
      '1 waitingForPulseWaveUpload',
      '1 wave 1',
      '1 wave 2',
      '1 completed',
      '1 complete',
      '2 measuring',
    ],
  ],
  [
    'the device aborts while waves are waiting',
    [start, ...waves, abort, 5000],
    ['1 measuring', '1 wave 1', '1 wave 2', '1 aborted'],
  ],
  [
    'the start frame got lost',
    [...waves, 2000, end, 5000],
    ['1 measuring', '1 wave 1', '1 wave 2', '1 measuring', '1 completed', '1 complete'],
  ],
];

// Wave frames are held back until their upload ends, which is why 'wave 2' follows
// 'waitingForPulseWaveUpload' although it was sent before the end frame. Completion needs both the
// end frame and the end of the upload, in either order. A new start frame closes the upload at
// once, so measurement 1 completes before 2 begins. An abort still delivers the waves but no
// completion, and waves without a start frame open a measurement of their own.
test.each(courses)('a measurement emits the right events when %s', async (_, course, expected) => {
  const { client, device } = await connectedClient();
  const heard = watch(client);
  for (const each of course)
    if (typeof each === 'number') await time.advance(each);
    else device.notify(each);
  expect(heard).toEqual(expected);
});

test('the upload ends after a second without a frame, and missing frames are reported', async () => {
  const { client, device } = await connectedClient();
  const states: unknown[] = [];
  client.measurementStateStream.listen((state) => states.push(state));
  device.notify(start);
  device.notify(waveFrame(0, 1, 2));
  await time.advance(900);
  // This restarts the quiet second: the upload now ends after 1900 ms in all, not after 1000.
  device.notify(waveFrame(0, 2, 2));
  device.notify(waveFrame(2, 1, 10));
  // A repeated frame is counted once, so channel 2 has 1 frame of 10 and the series is incomplete.
  device.notify(waveFrame(2, 1, 10));

  await time.advance(1000);
  // The one state so far comes from the start frame; waves do not change the state before their
  // upload ends.
  expect(states).toHaveLength(1);
  await time.advance(50);
  expect(states.at(-1)).toMatchObject({
    hasMissingPulseWaveFrames: true,
    channelFrameCounts: new Map([
      [0, 2],
      [2, 1],
    ]),
    channelFrameTotals: new Map([
      [0, 2],
      [2, 10],
    ]),
  });
});

function results(client: RuzBleClient) {
  const events: RuzMeasurementDraftCompletedEvent[] = [];
  // The service hears only what the client emits from now on, so this has to be called before the
  // frames are sent.
  new RuzMeasurementService(client).completedDraftStream.listen((event) => events.push(event));
  return events;
}

test('the data of a measured hand is converted to the payload of its pulse report', async () => {
  const { client, device } = await connectedClient();
  const events = results(client);
  // The last argument is the `freq` of the frame and serves as a marker. Channels 0, 1 and 2 end
  // up in chi, guan and cun; 74 from channel 3 must not appear in the payload.
  for (const frame of [start, waveFrame(0, 1, 1, 70), waveFrame(1, 1, 2, 71), waveFrame(1, 2, 2, 72)])
    device.notify(frame);
  for (const frame of [waveFrame(2, 1, 1, 73), waveFrame(3, 1, 1, 74), end]) device.notify(frame);
  await time.advance(2000);

  const rate = (freq: number) => expect.objectContaining({ freq });
  expect(events.map((event) => event.toMeasurementPayload(1, '12', '345'))).toEqual([
    {
      chiData: [rate(70)],
      guanData: [rate(71), rate(72)],
      cunData: [rate(73)],
      graphPath: '',
      graphValue: '',
      cunEffect: 0,
      guanEffect: 0,
      chiEffect: 0,
      id: '',
      pulseResult: '',
      standardId: '12',
      visitId: '345',
      outVisitId: '',
      part: 1,
    },
  ]);
});

test('data that was measured before the connection got lost is left out of the next result', async () => {
  const { client, device } = await connectedClient();
  const events = results(client);
  for (const frame of [start, ...waves]) device.notify(frame);
  // The upload ends here, so the waves are already stored, not merely pending, when the link is
  // lost. No end frame was sent, so they belong to no result.
  await time.advance(2000);
  await device.disconnect();
  await after(300, client.connect(sighted(device)));

  for (const frame of [start, waveFrame(0, 1, 1, 99), end]) device.notify(frame);
  await time.advance(2000);
  // Exactly one result with the single marker 99 shows that the earlier waves were neither
  // reported by themselves nor mixed in.
  expect(events.map(({ draft }) => draft.chiData.map(({ freq }) => freq))).toEqual([[99]]);
});

test.each([
  ['noisy', ['complete']],
  ['aborted', []],
  ['lost', []],
] as const)('a simulated measurement that is %s has the results %j', async (course, expected) => {
  const device = new SimulatedPulseDevice('D0:02', 'mv-2', course);
  const { client } = makeClient(device);
  const events = results(client);
  await after(300, client.connect(sighted(device)));
  await client.enableDevice();
  await client.selectLeftHand();
  await client.startMeasure();
  // Time for the whole simulated course, including the quiet second after the upload.
  await time.advance(20_000);
  expect(
    events.map(({ draft: { chiData, guanData, cunData } }) =>
      chiData.length + guanData.length + cunData.length === 30 ? 'complete' : 'partial',
    ),
  ).toEqual(expected);
});
