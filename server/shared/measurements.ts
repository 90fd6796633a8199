import type { Int64 } from '../../src/app/core/utils/json_value.ts';
import { seedMeasurements } from '../seeds/measurements.ts';
import type { World } from '../world.ts';
import type { Archive } from './families.ts';

/** Blood pressure in mmHg, blood sugar in mmol/L before and after meals, temperature in °C, sleep in hours. */
export type Measure =
  | 'sbp'
  | 'dbp'
  | 'heartRate'
  | 'oxygen'
  | 'sugarBefore'
  | 'sugarAfter'
  | 'temperature'
  | 'steps'
  | 'sleep'
  | 'bmi';

export interface Measurement {
  id: Int64;
  /** Who was measured. */
  archive: Archive;
  /** No call adds typed ones: the app has no form for them, only the example data has some. */
  source: 'ring' | 'station' | 'typed';
  values: Partial<Record<Measure, number>>;
  time: number;
}

/** What devices, stations and people noted about everybody's health, oldest first. */
export const measurementsOf = (world: World): Measurement[] =>
  world.part('measurements', () => seedMeasurements(world));

/** Adds a measurement. Leaves out zeros, which devices send for what they didn't measure. */
export function addMeasurement(
  world: World,
  archive: Archive,
  source: Measurement['source'],
  values: Measurement['values'],
): Measurement {
  const known = Object.fromEntries(Object.entries(values).filter(([, value]) => value > 0));
  const added = { id: world.newId(), archive, source, values: known, time: world.now() };
  measurementsOf(world).push(added);
  return added;
}

export const latest = (world: World, archive: Archive, measure: Measure): number | undefined =>
  measurementsOf(world).findLast((one) => one.archive === archive && one.values[measure] !== undefined)
    ?.values[measure];
