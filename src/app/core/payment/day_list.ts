import { asMaps, encodeJson } from '@/app/core/utils/json_value';
import { readJson } from '@/app/core/utils/readers';
import { ownPreferences } from '@/app/data/services/own_preferences';
import { clock } from '@/platform/clock';

/** By then the server knows what was paid, and what wasn't has lapsed. */
const day = 86_400_000;

interface Kept {
  /** When it began. */
  since: number;
}

/** What the phone remembers of a resident's payments, also when it ends the app. `own` is theirs after a sign-out, too. */
export const dayList = <T extends Kept>(key: string) => ({
  read: (own: Pick<typeof ownPreferences, 'get'> = ownPreferences) =>
    (asMaps(readJson(own.get(key) ?? '')) as unknown as T[]).filter(
      ({ since }) => clock.now() - Number(since) < day,
    ),
  keep: (all: T[], own: Pick<typeof ownPreferences, 'set'> = ownPreferences) => own.set(key, encodeJson(all)),
});
