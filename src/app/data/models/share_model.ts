import type { Int64 } from '@/app/core/utils/json_value';

/** What a detail page gives its share sheet: the link that the sheet draws as a QR code. */
export class ShareModel {
  constructor(readonly link: string) {}

  /** The link to a detail page, as "velmora:///house/detail/42". */
  static of(route: string, id: Int64) {
    return new ShareModel(`velmora://${route}/${id}`);
  }
}
