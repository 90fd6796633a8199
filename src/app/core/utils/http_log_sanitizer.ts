import { splitQuery } from '@/app/core/utils/split_query';
import { encodeJson, type Json } from './json_value';
import { readJson } from './readers';

const secretParts =
  /authorization|token$|apikey|cookie|sessionid|signature|password|secret|openid|unionid|ownerid|memberid|deviceid|account|idcard|cardid|address|longitude|latitude|phone|mobile/;
/** One-time codes that residents send; a reply's "code" is only its status. */
const oneTimeCodes = ['captcha', 'code', 'newcode'];

type Direction = 'request' | 'reply';

function isSensitiveHttpLogKey(key: string, direction: Direction): boolean {
  const plain = key.toLowerCase().replace(/[_-]/g, '');
  return secretParts.test(plain) || (direction === 'request' && oneTimeCodes.includes(plain));
}

/** Whether a call is about somebody's health. Its data never gets into the records. */
const isAboutHealth = (address: string) => /\/(health|Movements5)\//.test(splitQuery(address).path);

const redact = (text: string) =>
  text
    .replace(/Bearer\s+[^\s,}\]]+/gi, 'Bearer <redacted>')
    .replace(/([?&](?:token|access_token|accessToken|authorization)=)[^&\s]+/gi, '$1<redacted>')
    // Without the \b, silence in a reply's sound, which is a long run of one letter, takes seconds.
    .replace(/\b[\w-]{16,}\.[\w-]{16,}\.[\w-]{16,}/g, '<redacted-jwt>');

export function sanitizeString(text: string, maxLength = 160): string {
  const safe = redact(text);
  return safe.length <= maxLength ? safe : `${safe.slice(0, maxLength)}...<${safe.length} chars>`;
}

const describe = (value: object) =>
  Array.isArray(value) ? `List(length=${value.length})` : `Map(keys=${Object.keys(value).length})`;

function sanitizeValue(value: unknown, direction: Direction, depth = 0): unknown {
  if (typeof value === 'string') return sanitizeString(value, 2000);
  if (typeof value !== 'object' || value === null) return value;
  if (depth > 5) return describe(value);
  if (Array.isArray(value))
    return value.slice(0, 30).map((item) => sanitizeValue(item, direction, depth + 1));
  return sanitizeMap(Object.entries(value).slice(0, 80), direction, depth);
}

const sanitizeMap = (entries: [string, unknown][], direction: Direction, depth = 0): Json =>
  Object.fromEntries(
    entries.map(([key, value]) => [
      key,
      isSensitiveHttpLogKey(key, direction) ? '<redacted>' : sanitizeValue(value, direction, depth + 1),
    ]),
  );

const decoded = (data: unknown) => (typeof data === 'string' ? (readJson(data) ?? data) : data);

/**
 * Headers, query, body or reply as the text of a request record, without secrets. `address` is the URL of the call,
 * which tells whether its data may be recorded.
 */
export function formatRecordData(data: unknown, direction: Direction, address = ''): string {
  if (data === null || data === undefined) return '';
  if (isAboutHealth(address)) return '<health>';
  if (data instanceof FormData) {
    const parts = [...data.entries()];
    const texts = parts.filter((part): part is [string, string] => typeof part[1] === 'string');
    const files = parts.filter(([, value]) => typeof value !== 'string').map(([name]) => name);
    return `${encodeJson(sanitizeMap(texts, direction), 2)}\nFiles: ${files.join(', ')}`;
  }
  const text = encodeJson(sanitizeValue(decoded(data), direction), 2);
  return text.length <= 16000 ? text : `${text.slice(0, 16000)}...<truncated>`;
}

/** The address for a request record: secret values in its query are hidden, the path stays as it is. */
export function recordUrl(address: string): string {
  const { path, query } = splitQuery(address);
  if (!String(query)) return address;
  if (isAboutHealth(address)) return `${path}?<health>`;
  const pairs = [...query].map(
    ([key, value]) =>
      `${key}=${isSensitiveHttpLogKey(key, 'request') ? '<redacted>' : sanitizeString(value)}`,
  );
  return `${path}?${pairs.join('&')}`;
}
