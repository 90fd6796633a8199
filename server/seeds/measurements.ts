import { type Archive, familiesOf } from '../shared/families.ts';
import type { Measurement } from '../shared/measurements.ts';
import type { World } from '../world.ts';

const hour = 3_600_000;

/** A value around `middle` that differs from day to day and drifts over the weeks, but is the same at every start. */
function around(middle: number, width: number, day: number, salt: number, digits = 0) {
  const jump = Math.sin(day * 12.9898 + salt * 78.233) * 43_758.5453;
  const drift = Math.sin(day / 6 + salt);
  return Number((middle + width * (1.2 * (jump - Math.floor(jump)) - 0.6 + 0.4 * drift)).toFixed(digits));
}

/** 周阿姨's blood pressure and pulse. She takes her tablets, but not every day. */
const pressure = (day: number): Measurement['values'] => ({
  sbp: around(136, 12, day, 10),
  dbp: around(84, 7, day, 11),
  heartRate: around(76, 7, day, 12),
});

/** How often and by what each member of the family is measured, and the values. `day` is how many days ago. */
const habits: [
  name: string,
  everyDays: number,
  source: Measurement['source'],
  values: (day: number) => Measurement['values'],
][] = [
  [
    '林小满',
    1,
    'ring',
    (day) => ({
      heartRate: around(72, 8, day, 2),
      oxygen: around(97.5, 1.4, day, 3),
      temperature: around(36.5, 0.3, day, 4, 1),
      steps: around(7600, 3900, day, 5),
      sleep: around(7.1, 1.2, day, 6, 1),
    }),
  ],
  [
    '林小满',
    9,
    'typed',
    // Today's values come from the station, below.
    (day) =>
      day > 0
        ? { sbp: around(112, 7, day, 7), dbp: around(73, 5, day, 8), bmi: around(19.8, 0.2, day, 9, 1) }
        : {},
  ],
  [
    '林小满',
    60,
    'station',
    () => ({
      sbp: 114,
      dbp: 72,
      heartRate: 70,
      oxygen: 98,
      sugarBefore: 4.9,
      sugarAfter: 6.1,
      bmi: 19.8,
    }),
  ],
  [
    '周慧琴',
    1,
    'typed',
    // Every fourth day her blood pressure comes from the station, below.
    (day) => ({ ...(day % 4 > 0 && pressure(day)), steps: around(6200, 2100, day, 13) }),
  ],
  [
    '周慧琴',
    4,
    'station',
    (day) => ({
      ...pressure(day),
      sugarBefore: around(6, 0.6, day, 14, 1),
      sugarAfter: around(8.1, 1, day, 15, 1),
      oxygen: around(96, 1.5, day, 16),
      bmi: around(23.6, 0.2, day, 17, 1),
    }),
  ],
  ['林国栋', 3, 'typed', (day) => ({ sbp: around(128, 8, day, 18), dbp: around(80, 6, day, 19) })],
  ['林一一', 12, 'typed', (day) => ({ temperature: around(36.7, 0.4, day, 20, 1) })],
];

/** The measurements of the last two months. */
export function seedMeasurements(world: World): Measurement[] {
  const now = Date.now();
  return habits
    .flatMap(([name, everyDays, source, values]) => {
      const archive = familiesOf(world).archives.find(({ data }) => data.name === name) as Archive;
      return Array.from({ length: Math.ceil(60 / everyDays) }, (_, i) => {
        const day = i * everyDays;
        const time = now - (day * 24 + 2 + (day % 5) / 2) * hour;
        return { id: world.newId(), archive, source, values: values(day), time };
      });
    })
    .sort((a, b) => a.time - b.time);
}
