import type { Entry } from '@/app/core/navigation/entry';
import { parseInt64 } from '@/app/core/utils/json_value';

/** Closes a page that was opened without a valid id. */
export function closeWithoutId(entry: Entry) {
  if ((parseInt64(String(entry.args)) ?? 0) <= 0) entry.close();
}
