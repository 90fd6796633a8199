import { isMap, type Json, textOf } from '@/app/core/utils/json_value';
import { readJson } from '@/app/core/utils/readers';
import { settings } from '@/settings';

/** Returns the full address of a picture: some areas of the server leave out the host. */
export function pictureAddress(path: unknown): string {
  const text = textOf(path).trim();
  if (text === '' || /^(https?:\/\/|assets\/|\/assets\/)/.test(text)) return text;
  try {
    return new URL(text.replace(/^\/+/, ''), settings.fileServer).href;
  } catch {
    // One unreadable address, such as "ftp:", must not make its whole list fail.
    return '';
  }
}

/** Pictures come as a list of addresses or of records with one, as one record, or as a text: '["a.png","b.png"]'. */
export function picturesOf(value: unknown): string[] {
  if (isMap(value)) return picturesOf([value]);
  const list = typeof value === 'string' && /^\s*\[/.test(value) ? readJson(value) : value;
  const items = Array.isArray(list)
    ? list
    : textOf(value)
        .replace(/^\s*\[|\]\s*$/g, '')
        .split(',')
        .map((part) => part.trim().replace(/^["']+|["']+$/g, ''));
  const addressOf = (item: unknown) =>
    isMap(item) ? (item.url ?? item.path ?? item.src ?? item.fileUrl) : item;
  return items
    .map(addressOf)
    .filter((item) => item !== 'null')
    .map(pictureAddress)
    .filter(Boolean);
}

export const pictureRule =
  (...keys: string[]) =>
  (json: Json): string =>
    pictureAddress(keys.map((key) => json[key]).find((value) => value !== null && value !== undefined));

export const picturesRule =
  (...keys: string[]) =>
  (json: Json): string[] =>
    picturesOf(keys.map((key) => json[key]).find((value) => value !== null && value !== undefined));
