import { parse, stringify } from 'lossless-json';

/**
 * A 64-bit whole number, as the server uses for ids: a plain number while that is exact, else a bigint.
 * Equal values are always `===`.
 */
export type Int64 = number | bigint;
export type Json = Record<string, unknown>;

const limit = 2n ** 63n;

const exact = (value: bigint): Int64 => {
  const number = Number(value);
  return Number.isSafeInteger(number) ? number : value;
};

/** Undefined unless the text is a whole number: "12abc" and "3.5" aren't. */
export function parseInt64(text: string): Int64 | undefined {
  const trimmed = text.trim();
  if (!/^([+-]?\d+|[+-]?0x[\da-f]+)$/i.test(trimmed)) return undefined;
  const negative = trimmed.startsWith('-');
  const size = BigInt(trimmed.replace(/^[+-]/, ''));
  const value = negative ? -size : size;
  return value >= -limit && value < limit ? exact(value) : undefined;
}

/** Parses JSON and keeps long ids exact. `JSON.parse` rounds them, and the app would open somebody else's record. */
export function decodeJson(text: string): unknown {
  if (!/\d{16}/.test(text)) return JSON.parse(text);
  return parse(text, null, {
    parseNumber: (digits) => parseInt64(digits) ?? Number(digits),
    // The last of equal keys counts, as in `JSON.parse`.
    onDuplicateKey: ({ newValue }) => newValue,
  });
}

export const encodeJson = (value: unknown, indent?: number): string =>
  stringify(value, null, indent) ?? 'null';

export const isMap = (value: unknown): value is Json =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** The value when it is a map, else an empty one. */
export const asMap = (value: unknown): Json => (isMap(value) ? value : {});

/** The maps in a list; other elements, and anything that is no list, count as absent. */
export const asMaps = (value: unknown): Json[] => (Array.isArray(value) ? value.filter(isMap) : []);

/**
 * Converts any value to a text. A map has none: `String` would make it "[object Object]". Neighbours can send lists so
 * deeply nested that this throws; they give an empty text, too.
 */
export function textOf(value: unknown): string {
  const read = (part: unknown): string => {
    if (Array.isArray(part)) return part.map(read).join();
    return isMap(part) ? '' : String(part ?? '');
  };
  try {
    return read(value);
  } catch {
    return '';
  }
}

/** The server writes truth as true, 1, "1", "true" or "yes". */
export function parseBool(value: unknown): boolean {
  if (typeof value === 'boolean') return value;
  if (typeof value === 'number' || typeof value === 'bigint') return Number(value) !== 0;
  return ['true', '1', 'yes'].includes(
    String(value ?? '')
      .trim()
      .toLowerCase(),
  );
}

export const JsonValue = {
  /** Numbers are cut to whole ones, texts must hold a whole number; anything else gives the fallback. */
  intValue(value: unknown, fallback: Int64 = 0): Int64 {
    if (typeof value === 'bigint') return value;
    if (typeof value === 'number') return Number.isFinite(value) ? Math.trunc(value) : fallback;
    return (typeof value === 'string' ? parseInt64(value) : undefined) ?? fallback;
  },
};
