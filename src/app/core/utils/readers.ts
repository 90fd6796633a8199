import {
  asMaps,
  decodeJson,
  type Int64,
  isMap,
  type Json,
  JsonValue,
  parseInt64,
  textOf,
} from './json_value';

/**
 * Records are declared as data. The server sends a value under various keys and marks missing ones in various ways, and
 * how to read them differs from area to area. So each file picks its rules once, and names the keys of each field:
 *
 *   const text = textRule({ pick: 'filled' });
 *   export const Shop = model({ id: intRule()('id', 'shopId'), name: text('shopName', 'name') });
 *   export type Shop = Model<typeof Shop>;
 *   Shop.fromJson(reply.data)
 */
export type Reader<T> = (json: Json) => T;
type Rule<T> = (...keys: string[]) => Reader<T>;

const isPresent = (value: unknown) => value !== null && value !== undefined;

interface TextOptions {
  /** `present`: the first key that isn't null wins, even if blank. `filled`: the first that holds more than blanks. */
  pick?: 'present' | 'filled';
  /** Whether the text loses its outer blanks. */
  trim?: boolean;
  /** Whether the text "null" counts as nothing. */
  nullText?: boolean;
  fallback?: string;
}

export function textRule(options: TextOptions = {}): Rule<string> {
  const { pick = 'present', trim = false, nullText = false, fallback = '' } = options;
  const isGap = (text: string) => text.trim() === '' || (nullText && text.trim() === 'null');
  const counts = pick === 'present' ? isPresent : (value: unknown) => !isGap(textOf(value));
  return (...keys) =>
    (json) => {
      const key = keys.find((key) => counts(json[key]));
      if (key === undefined) return fallback;
      const text = textOf(json[key]);
      if (isGap(text) && (trim || nullText)) return fallback;
      return trim ? text.trim() : text;
    };
}

interface NumberOptions<Fallback> {
  /**
   * `present`: the first key that isn't null wins, readable or not. `readable`: the first that holds a number.
   * `nonZero`: the first that holds one other than 0.
   */
  pick?: 'present' | 'readable' | 'nonZero';
  fallback?: Fallback;
}

interface IntOptions<Fallback> extends NumberOptions<Fallback> {
  /** What happens to a number such as 3.7. */
  reals?: 'truncate' | 'round' | 'refuse';
}

const rounding = {
  truncate: (value: number) => Math.trunc(value),
  /** Rounds halves away from zero. */
  round: (value: number) => Math.sign(value) * Math.round(Math.abs(value)),
  refuse: () => undefined,
};

/** For ids, which can be too long for a `number`. */
export function intRule<Fallback = Int64>(options: IntOptions<Fallback> = {}): Rule<Int64 | Fallback> {
  const { reals = 'truncate' } = options;
  return numberOf(options, (value) => {
    if (typeof value === 'number' && !Number.isInteger(value)) return rounding[reals](value);
    const read = JsonValue.intValue(value, Number.NaN);
    return Number.isNaN(read) ? undefined : read;
  });
}

/** For whole numbers to calculate with: amounts, kinds, ranks. */
export function countRule<Fallback = number>(options: IntOptions<Fallback> = {}): Rule<number | Fallback> {
  const read = intRule(options);
  return (...keys) =>
    (json) => {
      const value = read(...keys)(json);
      return typeof value === 'bigint' ? Number(value) : value;
    };
}

export function realRule<Fallback = number>(options: NumberOptions<Fallback> = {}): Rule<number | Fallback> {
  return numberOf(options, (value) => {
    const text = typeof value === 'boolean' ? '' : textOf(value).trim();
    const read = text === '' ? Number.NaN : Number(text);
    return Number.isFinite(read) ? read : undefined;
  });
}

function numberOf<T, Fallback>(options: NumberOptions<Fallback>, read: (value: unknown) => T | undefined) {
  const { pick = 'present' } = options;
  const fallback = 'fallback' in options ? (options.fallback as Fallback) : (0 as Fallback);
  const counts = {
    present: isPresent,
    readable: (value: unknown) => read(value) !== undefined,
    nonZero: (value: unknown) => Boolean(read(value)),
  }[pick];
  return (...keys: string[]) =>
    (json: Json): T | Fallback => {
      const key = keys.find((key) => counts(json[key]));
      return key === undefined ? fallback : (read(json[key]) ?? fallback);
    };
}

/** Finds the name whose list of words includes `word`. */
export const nameOf = <Name extends string>(words: Record<Name, string[]>, word: string): Name | undefined =>
  (Object.keys(words) as Name[]).find((name) => words[name].includes(word));

/** A value that came as JSON text; undefined when the text isn't JSON. */
export function readJson(text: string): unknown {
  try {
    return decodeJson(text);
  } catch {
    return undefined;
  }
}

/** Seconds or milliseconds since 1970, or "2026-05-01 08:30:00" in local time. Anything else is no date. */
export function readDate(value: unknown): Date | undefined {
  const date = new Date(dateSource(String(value ?? '').trim()));
  return Number.isNaN(date.getTime()) ? undefined : date;
}

/** What `new Date` has to be given for the text. */
function dateSource(text: string): string | number {
  const count = parseInt64(text);
  if (count !== undefined) return Number(count) * (count < 1e12 ? 1000 : 1);
  // `Date` takes a day without a time for UTC.
  if (/^\d{4}-\d\d-\d\d$/.test(text)) return `${text}T00:00`;
  return /^\d{4}-/.test(text) ? text.replace(' ', 'T') : Number.NaN;
}

/** The records of a list; elements that are no maps are left out. */
export const listOf =
  <T>(key: string, item: { fromJson: Reader<T> }): Reader<T[]> =>
  (json) =>
    asMaps(json[key]).map(item.fromJson);

type Fields = Record<string, Reader<unknown>>;
type Read<F extends Fields> = { -readonly [K in keyof F]: ReturnType<F[K]> };
export type Model<M extends { fromJson: Reader<unknown> }> = ReturnType<M['fromJson']>;

/**
 * Makes a record type from one reader for each field. A value that isn't a map is read as an empty one. Values that
 * follow from the fields are declared as getters:
 *
 *   const Bill = model({ state: count('state'), fen: count('amount') }, { get isPaid() { return this.state === 2; } });
 *
 * Use `with` for a changed copy: its getters follow the change. `{ ...bill }` would lose them.
 */
export function model<F extends Fields, D extends object = object>(
  fields: F,
  derived?: D & ThisType<Read<F> & D>,
) {
  const readers = Object.entries(fields);
  const make = (values: object) =>
    (derived ? Object.assign(Object.create(derived), values) : values) as Read<F> & Readonly<D>;
  return {
    fromJson: (json: unknown) => {
      const map = isMap(json) ? json : {};
      return make(Object.fromEntries(readers.map(([name, read]) => [name, read(map)])));
    },
    with: (record: Read<F>, changes: Partial<Read<F>>) => make({ ...record, ...changes }),
  };
}
