import { asMap, encodeJson, isMap, type Json } from './json_value';

/** What `mine` says otherwise than `before`, put over `latest`; maps within are looked through as well. */
export const withChanges = (latest: Json, before: Json, mine: Json): Json => ({
  ...latest,
  ...Object.fromEntries(
    Object.entries(mine)
      .filter(([key, value]) => encodeJson(value) !== encodeJson(before[key]))
      .map(([key, value]) => [
        key,
        isMap(value) ? withChanges(asMap(latest[key]), asMap(before[key]), value) : value,
      ]),
  ),
});
