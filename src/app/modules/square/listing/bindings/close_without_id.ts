import type { Entry } from '@/app/core/navigation/entry';
import { parseInt64 } from '@/app/core/utils/json_value';

/** There is nothing to show: whoever comes here that way is back at once. */
export function closeWithoutId(entry: Entry) {
  if ((parseInt64(String(entry.args)) ?? 0) <= 0) entry.close();
}
