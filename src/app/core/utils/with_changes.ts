import { asMap, encodeJson, isMap, type Json } from './json_value';

/**
 * What a form sends that saves a record as a whole: only what was changed in it, over what others have saved meanwhile.
 * All three are what the form would send: of the record that the server has by now, of the one that it was opened with, and
 * as it stands. Keys that are one answer, such as an amount and its unit, are named in `answers`: they are never mixed from
 * two people. Maps within are looked through as well.
 */
export function withChanges<T extends object>(latest: T, before: T, mine: T, answers: string[][] = []): T {
  const [theirs, opened, written] = [latest, before, mine] as [Json, Json, Json];
  const isChanged = (key: string) => encodeJson(written[key]) !== encodeJson(opened[key]);
  const changes = Object.entries(written).flatMap(([key, value]) => {
    const answer = answers.find((keys) => keys.includes(key));
    if (!(answer ?? [key]).some(isChanged)) return [];
    const isWhole = answer || !isMap(value);
    return [[key, isWhole ? value : withChanges(asMap(theirs[key]), asMap(opened[key]), value)]];
  });
  return { ...latest, ...Object.fromEntries(changes) };
}
