import { nav } from '@/app/core/navigation/navigator';
import type { Help } from '@/app/data/models/mutual_help';
import { ensureSignedIn } from '../../ensure_signed_in';

export function openHelp(help: Help) {
  if (ensureSignedIn())
    nav.push('/periphery/circum/detal', { circumId: help.id, type: help.helpType, item: help });
}
