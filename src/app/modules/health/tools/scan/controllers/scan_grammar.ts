import { type Int64, parseInt64 } from '@/app/core/utils/json_value';
import { ScanUrlUtils } from '@/app/core/utils/scan_url_utils';
import { readShareLink } from '@/app/core/widgets/share/share_link';
import { isDoorQrCode } from '@/app/data/providers/door_access';

/** What a text in no known form is for, by the page's argument `scanType`. */
const otherUses = { unified: 'neighbour', family: 'nothing', device: 'device' } as const;

export interface ScanMode {
  scanType: keyof typeof otherUses;
  /** The archive that a station is bound to; 0 for the resident's own. */
  fileId: Int64;
}

/** What a code is for: a page that takes it, a neighbour to look up, a device to bind, or nothing here. */
export type Scanned =
  | { use: 'page'; page: string; args: object | Int64 }
  | { use: (typeof otherUses)[ScanMode['scanType']]; text: string };

const page = (name: string, args: object | Int64): Scanned => ({ use: 'page', page: name, args });

/** The first number in a code of this form. 0 for any other text, and for numbers that don't fit into 64 bits. */
function numberIn(text: string, form: RegExp): Int64 {
  const numbers = form
    .exec(text)
    ?.slice(1)
    .map((digits) => parseInt64(digits) ?? 0);
  return numbers?.every((number) => number > 0) ? (numbers[0] ?? 0) : 0;
}

/** The first form that fits counts: a door's code may be a web link too, and anything can be a device's. */
export function readScanned(scanned: string, { scanType, fileId }: ScanMode): Scanned {
  const text = scanned.trim();
  if (!text) return { use: 'nothing', text };
  if (/^photo_/i.test(text)) return page('/health/photo-verify', { photoCode: text });
  if (isDoorQrCode(text)) return page('/door-access', { rawValue: text });
  const url = ScanUrlUtils.tryParseHttpUrl(text);
  if (url) return page('/common/web', { title: '', url: url.href, usePageTitle: true });
  const shared = readShareLink(text);
  if (shared) return page(shared.page, shared.id);
  const archive = numberIn(text, /^file_(\d+)$/) || numberIn(text, /^user_(\d+)_(\d+)$/);
  if (archive > 0) return page('/health/archive', { fileId: archive, readOnly: true });
  const cabinCode = text.startsWith('cabin_') ? text.slice('cabin_'.length).trim() : '';
  if (cabinCode) return page('/health/scan/cabin', { cabinCode, fileId });

  const person = numberIn(text, /^mine_(\d+)$/);
  if (person > 0) return page('/health/scan/friend', { fileId: person });
  const inviter = numberIn(text, /^user_(\d+)$/);
  if (inviter > 0) return page('/health/scan/join', { fileId: inviter });
  return { use: otherUses[scanType], text };
}
