import { EventStream } from '@/app/core/utils/event_stream';
import type { RuzBleClient } from './ruz_ble_client';
import type { RuzBleParsedFrame, RuzMeasurementState, RuzPulseMetrics } from './ruz_ble_models';

/** The pulse characteristics of one measured hand, by pulse position. */
export class RuzMeasurementResultDraft {
  constructor(
    readonly measurementId: number,
    readonly chiData: readonly RuzPulseMetrics[] = [],
    readonly guanData: readonly RuzPulseMetrics[] = [],
    readonly cunData: readonly RuzPulseMetrics[] = [],
  ) {}

  /** What the server takes as the pulse data of a report; `part` is 0 for the left hand and 1 for the right. */
  toMeasurementPayload(part: number, standardId: string, visitId: string) {
    return {
      cunData: this.cunData,
      chiData: this.chiData,
      guanData: this.guanData,
      graphPath: '',
      graphValue: '',
      cunEffect: 0,
      guanEffect: 0,
      chiEffect: 0,
      id: '',
      pulseResult: '',
      standardId,
      visitId,
      outVisitId: '',
      part,
    };
  }
}

export class RuzMeasurementDraftCompletedEvent {
  constructor(
    readonly state: RuzMeasurementState,
    readonly draft: RuzMeasurementResultDraft,
  ) {}

  toMeasurementPayload(part: number, standardId: string, visitId: string) {
    return this.draft.toMeasurementPayload(part, standardId, visitId);
  }
}

/** Collects what a client's device measures; publishes each result when its measurement is complete. */
export class RuzMeasurementService {
  readonly completedDraftStream = new EventStream<RuzMeasurementDraftCompletedEvent>();

  #draft = new RuzMeasurementResultDraft(0);
  #subscriptions: (() => void)[];

  constructor(client: RuzBleClient) {
    this.#subscriptions = [
      client.measurementStateStream.listen(({ measurementId }) => this.#follow(measurementId)),
      client.parsedFrameStream.listen((frame) => this.#collect(frame)),
      client.measurementCompletedStream.listen(({ state }) => {
        if (state.measurementId === this.#draft.measurementId)
          this.completedDraftStream.publish(new RuzMeasurementDraftCompletedEvent(state, this.#draft));
      }),
    ];
  }

  /** Doesn't dispose of the client, which belongs to the caller. */
  dispose() {
    for (const unsubscribe of this.#subscriptions) unsubscribe();
    this.completedDraftStream.close();
  }

  /** Starts a new draft for a new id. Each connection counts from 1; the 0 between two of them drops the old draft. */
  #follow(measurementId: number) {
    if (measurementId !== this.#draft.measurementId)
      this.#draft = new RuzMeasurementResultDraft(measurementId);
  }

  #collect({ metrics, channel, measurementId }: RuzBleParsedFrame) {
    if (!metrics || measurementId === undefined) return;
    this.#follow(measurementId);
    const { chiData, guanData, cunData } = this.#draft;
    const added = [chiData, guanData, cunData].map((data, position) =>
      position === channel ? [...data, metrics] : data,
    );
    this.#draft = new RuzMeasurementResultDraft(measurementId, ...added);
  }
}
