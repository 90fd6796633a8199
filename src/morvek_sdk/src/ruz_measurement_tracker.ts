import { EventStream } from '@/app/core/utils/event_stream';
import { clock } from '@/platform/clock';
import type {
  RuzBleFrameGroup,
  RuzBleParsedFrame,
  RuzMeasurementCompletedEvent,
  RuzMeasurementState,
} from './ruz_ble_models';
import { RuzBleProtocol } from './ruz_ble_protocol';

/** The upload pauses for no longer than this, in milliseconds. */
const longestPause = 1000;

const initial: RuzMeasurementState = {
  measurementId: 0,
  stage: 'idle',
  deviceReportedMeasureEnd: false,
  pulseWaveUploadCompleted: false,
  hasMissingPulseWaveFrames: false,
  channelFrameCounts: new Map(),
  channelFrameTotals: new Map(),
};

/**
 * Follows the measurements of a connected device. The device reports when one starts, ends or is aborted, but not when
 * it has uploaded all pulse waves: that is assumed after a pause of more than `longestPause`. A measurement is complete
 * when it has ended and its waves are uploaded.
 */
export class RuzMeasurementTracker {
  readonly parsedFrameStream = new EventStream<RuzBleParsedFrame>();
  readonly measurementStateStream = new EventStream<RuzMeasurementState>();
  readonly measurementCompletedStream = new EventStream<RuzMeasurementCompletedEvent>();

  #state = initial;
  /** Pulse-wave frames whose upload may still go on. */
  #waves: Uint8Array[] = [];
  #cancelRelease?: () => void;

  handleFrame(frame: Uint8Array) {
    if (!RuzBleProtocol.isPulseWaveFrame(frame)) {
      this.#publish(frame);
      return;
    }
    this.#waves.push(frame);
    this.#cancelRelease?.();
    this.#cancelRelease = clock.after(longestPause + 1, () => this.#releaseWaves());
  }

  /** For a new connection; waves that still wait are dropped. */
  reset() {
    this.#takeWaves();
    this.#update(initial);
  }

  #publish(bytes: Uint8Array): RuzBleParsedFrame {
    const measurementId = this.#state.measurementId || undefined;
    const frame = { ...RuzBleProtocol.decodeCommonFrame(bytes), measurementId };
    if (frame.controlCode === 1) this.#started();
    if (frame.controlCode === 2) this.#ended();
    if (frame.controlCode === 3) this.#aborted();
    this.parsedFrameStream.publish(frame);
    return frame;
  }

  #started() {
    // Waves that still wait belong to the measurement before.
    this.#releaseWaves();
    this.#begin();
  }

  #ended() {
    this.#beginIfNeeded();
    const complete = this.#state.pulseWaveUploadCompleted && this.#waves.length === 0;
    this.#update({
      stage: complete ? 'completed' : 'waitingForPulseWaveUpload',
      deviceReportedMeasureEnd: true,
    });
  }

  #aborted() {
    // If its waves were left waiting, they would begin a new measurement later.
    this.#publishWaves();
    this.#beginIfNeeded();
    this.#update({ stage: 'aborted' });
  }

  #begin() {
    this.#update({ ...initial, measurementId: this.#state.measurementId + 1, stage: 'measuring' });
  }

  #beginIfNeeded() {
    if (['idle', 'completed', 'aborted'].includes(this.#state.stage)) this.#begin();
  }

  #update(change: Partial<RuzMeasurementState>) {
    const state = { ...this.#state, ...change };
    this.#state = state;
    this.measurementStateStream.publish(state);
    if (state.stage === 'completed') this.measurementCompletedStream.publish({ state });
  }

  #takeWaves() {
    this.#cancelRelease?.();
    const waves = this.#waves;
    this.#waves = [];
    return waves;
  }

  #publishWaves() {
    const waves = this.#takeWaves();
    // Before the first frame is published, so that all of them carry the measurement's id.
    if (waves.length > 0) this.#beginIfNeeded();
    return waves.map((frame) => this.#publish(frame));
  }

  #releaseWaves() {
    const groups = new Map<number, RuzBleFrameGroup>();
    for (const { channel = 0, frameIndex = 0, frameTotal = 0 } of this.#publishWaves()) {
      const { frameIndexes = [] } = groups.get(channel) ?? {};
      groups.set(channel, { frameIndexes: [...frameIndexes, frameIndex], frameTotal });
    }
    if (groups.size === 0) return;

    const counts = new Map(this.#state.channelFrameCounts);
    const totals = new Map(this.#state.channelFrameTotals);
    for (const [channel, { frameIndexes, frameTotal }] of groups) {
      counts.set(channel, new Set(frameIndexes).size);
      totals.set(channel, frameTotal);
    }
    this.#update({
      stage: this.#state.deviceReportedMeasureEnd ? 'completed' : 'measuring',
      pulseWaveUploadCompleted: true,
      hasMissingPulseWaveFrames: RuzBleProtocol.hasMissingPulseWaveFrames(groups),
      channelFrameCounts: counts,
      channelFrameTotals: totals,
    });
  }
}
