import { nav } from '@/app/core/navigation/navigator';
import { stopIfLeft } from '@/app/core/navigation/stop_if_left';
import { once } from '@/app/core/utils/once';
import type { AroundHelpModel } from '@/app/data/models/around_help';
import { getAroundHelpDraft } from '@/app/data/providers/around_help';
import { ensureSignedIn } from '../../ensure_signed_in';

export function openHelp(help: AroundHelpModel) {
  if (ensureSignedIn())
    nav.push('/periphery/circum/detal', { circumId: help.id, type: help.helpType, item: help });
}

/** Opens the form for a new request with the server's draft. Saving a form without it would overwrite the draft. */
export const openPublish = once(async () => {
  if (!ensureSignedIn()) return;
  const draft = await stopIfLeft(getAroundHelpDraft());
  nav.push('/welfare/arount/assist/release', { draft });
});
