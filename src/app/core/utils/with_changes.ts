import { asMap, encodeJson, isMap, type Json } from './json_value';

/**
 * Puts the changes of a form into the latest record, for calls that save a record as a whole. What others have saved
 * meanwhile stays.
 * `latest`, `before` and `mine` are what the form would send: for the server's current record, for the record that the
 * form was opened with, and for the form as it is filled in.
 * `linkedFields` groups keys that belong together, such as an amount and its unit, so that they never come from two
 * people. Maps within the record are merged in the same way.
 */
export function withChanges<T extends object>(
  latest: T,
  before: T,
  mine: T,
  linkedFields: string[][] = [],
): T {
  const [theirs, opened, written] = [latest, before, mine] as [Json, Json, Json];
  const isChanged = (key: string) => encodeJson(written[key]) !== encodeJson(opened[key]);
  const changes = Object.entries(written).flatMap(([key, value]) => {
    const answer = linkedFields.find((keys) => keys.includes(key));
    if (!(answer ?? [key]).some(isChanged)) return [];
    const isWhole = answer || !isMap(value);
    return [[key, isWhole ? value : withChanges(asMap(theirs[key]), asMap(opened[key]), value)]];
  });
  return { ...latest, ...Object.fromEntries(changes) };
}
