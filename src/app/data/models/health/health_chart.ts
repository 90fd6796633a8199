import { asMap, asMaps, isMap, type Json } from '@/app/core/utils/json_value';
import { type HealthMetricDetailType, healthMetrics } from './health_metric_detail_type';
import { text } from './health_readers';

interface Line {
  name: string;
  /** The server's keys for the line's values; the first that holds a number counts. */
  keys: string[];
  /** Which number to read from "120/80"; 0 is the 120. */
  half?: 0 | 1;
}

const pulse = '脉搏';
const pressure = ['bp', 'value'];
const one = (name: string, ...keys: string[]): Line[] => [{ name, keys: [...keys, 'value'] }];

/** The lines in each metric's chart. */
const lines: Record<HealthMetricDetailType, Line[]> = {
  bloodPressure: [
    {
      name: '收缩压',
      keys: ['sbp', 'sign_press_high', 'signPressHigh', 'high', 'systolic', 'pressHigh', ...pressure],
    },
    {
      name: '舒张压',
      keys: ['dbp', 'sign_press_low', 'signPressLow', 'low', 'diastolic', 'pressLow', ...pressure],
      half: 1,
    },
    { name: pulse, keys: ['pulse', 'pulseRate', 'sign_pulse_rate', 'signPulseRate'] },
  ],
  bloodSugar: [
    ...one('餐后', 'blood_sugar', 'bloodSugar', 'glu', 'sign_glu_after', 'signGluAfter', 'after'),
    { name: '餐前', keys: ['sign_glu_before', 'signGluBefore', 'before'] },
  ],
  bloodOxygen: one('血氧', 'oxygen', 'sign_oxygen', 'signOxygen', 'bloodOxygen'),
  heartRate: one('心率', 'heart_rate', 'heartRate', 'sign_heart_rate', 'signHeartRate'),
  bmi: one('BMI', 'bmi'),
  temperature: one('体温', 'temperature', 'bodyTemperature', 'sign_temperature', 'signTemperature'),
  sleep: one('睡眠', 'sleep', 'sleepHours', 'sleep_duration', 'sleepDuration'),
  steps: one('步数', 'pedometer', 'steps', 'stepCount', 'step_count', 'dailySteps'),
};

/** The value of each line at one time; undefined leaves a gap in the line. */
export interface ChartPoint {
  label: string;
  values: (number | undefined)[];
}

export interface HealthChart {
  /** Names of the lines that have any value, in the order of each point's `values`. */
  lines: string[];
  points: ChartPoint[];
  /** The newest value as text, and the label of its point; both are empty without any. */
  latest: string;
  latestLabel: string;
}

/** "72" or "7.5": at most one decimal. */
export const figure = (value: number) => String(Number(value.toFixed(1)));

function numberIn(value: unknown, key: string, half: number): number | undefined {
  const parts = String(value ?? '').split('/');
  // A single number under `bp` or `value` is the systolic pressure.
  if (half === 1 && parts.length === 1 && pressure.includes(key)) return undefined;
  const part = (parts[half] ?? parts[0] ?? '').trim();
  const number = part === '' ? Number.NaN : Number(part);
  return Number.isFinite(number) ? Number(number.toFixed(2)) : undefined;
}

function valueIn(point: Json, { keys, half = 0 }: Line): number | undefined {
  for (const key of keys) {
    const value = numberIn(point[key], key, half);
    if (value !== undefined) return value;
  }
  return undefined;
}

const labelOf = text('time', 'label', 'date', 'day', 'month', 'x');

/** The values in a line's own list, which holds numbers, or records with a number and its time. */
const entriesOf = (list: unknown, key: string, half: number) =>
  [list].flat().map((entry, i) => {
    const { value, y, data, count } = asMap(entry);
    const number = isMap(entry) ? (value ?? y ?? data ?? count) : entry;
    return { label: labelOf(asMap(entry)) || String(i + 1), value: numberIn(number, key, half) };
  });

/** Reads a chart with a separate list for each line. Values with the same time label become one point. */
function pointsOfLists(lists: Json, wanted: Line[]): ChartPoint[] {
  const points: ChartPoint[] = [];
  for (const [line, { keys, half = 0 }] of wanted.entries()) {
    const entries = keys
      .map((key) => entriesOf(lists[key], key, half))
      .find((list) => list.some(({ value }) => value !== undefined));
    // Where the next value may go: a list keeps its order, even if it has the same label twice.
    let next = 0;
    for (const { label, value } of entries ?? []) {
      const known = points.findIndex((point, i) => i >= next && point.label === label);
      const at = known < 0 ? next : known;
      if (known < 0) points.splice(at, 0, { label, values: wanted.map(() => undefined) });
      (points[at] as ChartPoint).values[line] = value;
      next = at + 1;
    }
  }
  return points;
}

const listKeys = ['rows', 'records', 'list', 'items', 'points', 'chartData', 'values'];

/** Reads the points from any of the shapes that server calls return. */
function pointsIn(reply: unknown, wanted: Line[]): ChartPoint[] {
  let data = reply;
  while (isMap(data) && data.data !== null && data.data !== undefined) data = data.data;
  const lists = Array.isArray(data) ? { value: data } : asMap(data);
  const points = asMaps(Array.isArray(data) ? data : listKeys.map((key) => lists[key]).find(Array.isArray));
  if (points.length === 0) return pointsOfLists(lists, wanted);
  return points.map((point, i) => ({
    label: labelOf(point) || String(i + 1),
    values: wanted.map((line) => valueIn(point, line)),
  }));
}

/** Reads a chart. Points and lines without a number are left out. */
export function readChart(reply: unknown, metric: HealthMetricDetailType): HealthChart {
  const wanted = lines[metric];
  // Devices send 0 for what they didn't measure; only steps can really be 0.
  const measured = (value?: number) => (value === 0 && metric !== 'steps' ? undefined : value);
  const all = pointsIn(reply, wanted).map(({ label, values }) => ({ label, values: values.map(measured) }));
  const drawn = wanted.map((_, line) => all.some(({ values }) => values[line] !== undefined));
  const points = all
    .filter(({ values }) => values.some((value) => value !== undefined))
    .map(({ label, values }) => ({ label, values: values.filter((_, line) => drawn[line]) }));
  const names = wanted.filter((_, line) => drawn[line]).map(({ name }) => name);
  // Devices don't say whether a sugar was measured before or after a meal.
  if (names.join() === '餐后') names[0] = healthMetrics.bloodSugar.title;
  return { lines: names, points, ...latestOf(points, names, metric) };
}

interface Reading {
  /** Name of the line; empty when the metric's title is enough. */
  name: string;
  value: string;
  /** Empty for the pulse in a chart of the blood pressure. */
  unit: string;
}

/** The readings at one time. Systolic and diastolic pressure are joined to "120/80". */
export function readingsOf(
  { values }: ChartPoint,
  names: string[],
  metric: HealthMetricDetailType,
): Reading[] {
  const { unit } = healthMetrics[metric];
  const readings = names.flatMap((name, line) => {
    const value = values[line];
    if (value === undefined) return [];
    const isNamed = names.length > 1 || name === pulse;
    return [{ name: isNamed ? name : '', value: figure(value), unit: name === pulse ? '' : unit }];
  });
  if (metric !== 'bloodPressure' || !names.includes('舒张压')) return readings;
  const said = (wanted: string) => readings.find(({ name }) => name === wanted)?.value;
  const [high, low] = [said('收缩压'), said('舒张压')];
  const both = high || low ? [{ name: '', value: `${high ?? '--'}/${low ?? '--'}`, unit }] : [];
  return [...both, ...readings.filter(({ name }) => name === pulse)];
}

function latestOf(points: ChartPoint[], names: string[], metric: HealthMetricDetailType) {
  const readings = points.flatMap((point) => {
    const [first] = readingsOf(point, names, metric);
    return first && first.name !== pulse ? { latest: first.value, latestLabel: point.label } : [];
  });
  return readings.at(-1) ?? { latest: '', latestLabel: '' };
}
