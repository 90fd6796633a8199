import { nav } from '@/app/core/navigation/navigator';
import { whileHere } from '@/app/core/navigation/while_here';
import { once } from '@/app/core/utils/once';
import type { AroundHelpModel } from '@/app/data/models/around_help';
import { getAroundHelpDraft } from '@/app/data/providers/around_help';
import { ensureSignedIn } from '../../ensure_signed_in';

export function openHelp(help: AroundHelpModel) {
  if (ensureSignedIn())
    nav.push('/periphery/circum/detal', { circumId: help.id, type: help.helpType, item: help });
}

/** The form for a request of one's own, with the draft that the server keeps: an empty one would take its place. */
export const openPublish = once(async () => {
  if (!ensureSignedIn()) return;
  const draft = await whileHere(getAroundHelpDraft());
  nav.push('/welfare/arount/assist/release', { draft });
});
