/** A device found by a scan. */
export interface RuzBleDevice {
  readonly id: string;
  readonly name: string;
  readonly localName?: string;
  /** Signal strength when last seen. */
  readonly rssi: number;
}

export interface RuzBleConnectionInfo {
  readonly deviceId: string;
}

/** The pulse characteristics of one pulse-wave frame, under the names and in the order of the upload. */
export interface RuzPulseMetrics {
  readonly pos: number;
  /** Pulse rate. */
  readonly freq: number;
  readonly peak: number;
  readonly slop: number;
  readonly h1: number;
  readonly h2: number;
  readonly h3: number;
  readonly h4: number;
  readonly h5: number;
  readonly t1: number;
  readonly t4: number;
  readonly t5: number;
  readonly t: number;
  readonly w: number;
  readonly asValue: number;
  readonly ad: number;
  readonly t6: number;
}

export type RuzBleFrameKind =
  | 'pulse-wave'
  | 'control'
  | 'version'
  | 'upgrade-id'
  | 'upgrade-request-ack'
  | 'upgrade-next-frame'
  | 'upgrade-complete'
  | 'upgrade-error'
  | 'unknown';

/** One frame from the device. Each `kind` sets only some of the optional fields. */
export interface RuzBleParsedFrame {
  readonly kind: RuzBleFrameKind;
  readonly bytes: Uint8Array;
  readonly measurementId?: number;
  /** The pulse position: 0 chi, 1 guan, 2 cun. */
  readonly channel?: number;
  /** Place in the channel's series, from 1. */
  readonly frameIndex?: number;
  readonly frameTotal?: number;
  readonly metrics?: RuzPulseMetrics;
  readonly version?: string;
  readonly upgradeId?: readonly number[];
  readonly nextUpgradeFrame?: number;
  /** 1: a measurement starts, 2: it has ended, 3: it was aborted. */
  readonly controlCode?: number;
}

/** The pulse-wave frames of one channel within a batch. */
export interface RuzBleFrameGroup {
  readonly frameIndexes: readonly number[];
  readonly frameTotal: number;
}

export type RuzMeasurementStage =
  'idle' | 'measuring' | 'waitingForPulseWaveUpload' | 'completed' | 'aborted';

export interface RuzMeasurementState {
  /** 1, 2, 3 … since the connection was made; 0 before the first measurement. */
  readonly measurementId: number;
  readonly stage: RuzMeasurementStage;
  readonly deviceReportedMeasureEnd: boolean;
  readonly pulseWaveUploadCompleted: boolean;
  readonly hasMissingPulseWaveFrames: boolean;
  /** How many different frames each channel delivered, and how many its series has. */
  readonly channelFrameCounts: ReadonlyMap<number, number>;
  readonly channelFrameTotals: ReadonlyMap<number, number>;
}

export interface RuzMeasurementCompletedEvent {
  readonly state: RuzMeasurementState;
}
