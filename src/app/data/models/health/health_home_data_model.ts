import type { Json } from '@/app/core/utils/json_value';
import { type Model, model } from '@/app/core/utils/readers';
import { type HealthMetricDetailType, noValue } from './health_metric_detail_type';
import { count, id, text, textOr } from './health_readers';

const value = textOr(noValue);
/** Devices send 0 for what they didn't measure. */
const measured =
  (...keys: string[]) =>
  (json: Json) =>
    keys.map((key) => value(key)(json)).find((text) => text !== noValue && Number(text) !== 0) ?? noValue;

/** Rounds 128.6 to 129; a text that is no number stays as it is. */
function rounded(json: Json, key: string): string {
  const written = measured(key)(json);
  const number = Number(written);
  return Number.isFinite(number) ? String(Math.round(number)) : written;
}

function bloodPressure(json: Json): string {
  const both = [rounded(json, 'signPressHigh'), rounded(json, 'signPressLow')];
  return both.every((part) => part === noValue) ? noValue : both.join('/');
}

/** The metrics on the health tab. */
export type HomeMetric = Exclude<HealthMetricDetailType, 'bmi'>;

/** A family member's health, as the health tab shows it. */
export const HealthHomeDataModel = model({
  fileId: id('fileId', 'archiveId', 'healthFileId', 'id'),
  name: text('name'),
  phone: text('phone', 'mobile', 'telephone'),
  warningCount: count('warns'),
  /** 0 without one. */
  healthScore: (json) => Math.max(0, Math.min(100, count('score')(json))),
  /** The latest value of each metric. */
  values: (json): Record<HomeMetric, string> => ({
    bloodPressure: bloodPressure(json),
    bloodOxygen: measured('signOxygen')(json),
    bloodSugar: measured('signGluAfter', 'signGluBefore')(json),
    heartRate: measured('signHeartRate')(json),
    temperature: measured('temperature', 'signTemperature', 'bodyTemperature')(json),
    sleep: measured('sleepHours', 'sleepDuration', 'sleep')(json),
    steps: value('pedometer', 'stepCount', 'dailySteps', 'steps')(json),
  }),
});
export type HealthHomeDataModel = Model<typeof HealthHomeDataModel>;
