import { nav } from '@/app/core/navigation/navigator';
import type { AroundHelpModel } from '@/app/data/models/around_help';
import { ensureSignedIn } from '../../ensure_signed_in';

export function openHelp(help: AroundHelpModel) {
  if (ensureSignedIn())
    nav.push('/periphery/circum/detal', { circumId: help.id, type: help.helpType, item: help });
}
