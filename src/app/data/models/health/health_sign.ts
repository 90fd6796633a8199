import type { Json } from '@/app/core/utils/json_value';
import { type Model, model, realRule } from '@/app/core/utils/readers';
import { clock } from '@/platform/clock';
import { figure } from './health_chart';
import { noValue } from './health_metric_detail_type';
import { id, text, textOr } from './health_readers';

/** Devices send 0 for what they didn't measure. */
const real = realRule<undefined>({ pick: 'nonZero', fallback: undefined });
/** Reads 135 from "135/85", which some stations send for a single value. */
const measure =
  (...keys: string[]) =>
  (json: Json) =>
    real(...keys)(Object.fromEntries(keys.map((key) => [key, String(json[key] ?? '').split('/')[0]])));

const withUnit = (value: number | undefined, unit = '') =>
  value === undefined ? noValue : figure(value) + unit;

/** The vital signs that a health manager or a station took at one time. */
export const HealthSignModel = model(
  {
    cardId: id('id', 'cardId'),
    createTime: text('createTime', 'time', 'date'),
    title: textOr('基础体征检测')('title', 'signName', 'name', 'examName'),
    leaderName: text('leaderName', 'doctorName'),
    cabinName: text('cabinName', 'orgName'),
    signPressHigh: measure('signPressHigh', 'sign_press_high', 'sbp', 'pressHigh'),
    signPressLow: measure('signPressLow', 'sign_press_low', 'dbp', 'pressLow'),
    signOxygen: measure('signOxygen', 'sign_oxygen', 'oxygen'),
    signHeartRate: measure('signHeartRate', 'sign_heart_rate', 'heartRate', 'heart_rate'),
    signGluAfter: measure('signGluAfter', 'sign_glu_after', 'gluAfter', 'bloodSugar', 'blood_sugar', 'glu'),
    signGluBefore: measure('signGluBefore', 'sign_glu_before', 'gluBefore'),
    signPulseRate: measure('signPulseRate', 'sign_pulse_rate', 'pulseRate'),
    bmi: measure('bmi'),
  },
  {
    get heartRateText() {
      return withUnit(this.signHeartRate, 'BMP');
    },
    get bloodOxygenText() {
      return withUnit(this.signOxygen, '%Hbo2');
    },
    get bloodSugarText() {
      return withUnit(this.signGluAfter ?? this.signGluBefore);
    },
    get bloodPressureText() {
      const both = [this.signPressHigh, this.signPressLow];
      return both.every((value) => value === undefined)
        ? noValue
        : `${both.map((value) => withUnit(value)).join('/')}mmHg`;
    },
    /** The tiles of the latest check. */
    get overviewMetrics() {
      return [
        { label: '心率', value: withUnit(this.signHeartRate), unit: 'bpm' },
        { label: '血压', value: withUnit(this.signPressHigh), unit: 'mmHg' },
        { label: '血糖', value: this.bloodSugarText, unit: 'mmol/L' },
        { label: '血氧', value: withUnit(this.signOxygen, '%'), unit: 'Hbo2' },
        { label: 'BMI', value: withUnit(this.bmi), unit: 'kg/m^2' },
      ];
    },
    get dateText() {
      return this.createTime.slice(0, 10) || noValue;
    },
    get monthDayText() {
      return this.createTime.length < 10 ? this.dateText : this.createTime.slice(5, 10);
    },
    /** The history is filtered by it. Records without a date count as this year's. */
    get yearText() {
      return this.createTime.length < 4
        ? String(new Date(clock.now()).getFullYear())
        : this.createTime.slice(0, 4);
    },
  },
);
export type HealthSignModel = Model<typeof HealthSignModel>;
