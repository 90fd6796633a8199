import { type Int64, parseInt64 } from '@/app/core/utils/json_value';

/** Pages that a share link can lead to. */
const sharedPages = [
  '/house/detail',
  '/square/secondh/detail',
  '/employment/detail',
  '/imgt/detail',
  '/square/video/info',
] as const;
type SharedPage = (typeof sharedPages)[number];

/** The link to a detail page, as "velmora:///house/detail/42". */
export const shareLink = (page: SharedPage, id: Int64) => `velmora://${page}/${id}`;

/** Where such a link leads; undefined for any other text. */
export function readShareLink(text: string): { page: SharedPage; id: Int64 } | undefined {
  const [, name, digits = ''] = /^velmora:\/\/(\/.+)\/(\d+)$/.exec(text) ?? [];
  const page = sharedPages.find((one) => one === name);
  const id = parseInt64(digits);
  return page && id ? { page, id } : undefined;
}
