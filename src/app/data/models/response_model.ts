import { asMaps, isMap, type Json, JsonValue, parseInt64, textOf } from '@/app/core/utils/json_value';
import type { Reader } from '@/app/core/utils/readers';

/** The envelope of every reply of the server: lists come in `rows` with their `total`, all else in `data`. */
export interface ResponseModel<T = unknown> {
  code: number;
  msg: string;
  rows?: T;
  data?: T;
  total: number;
  realNameAuth: boolean;
}

export const ResponseModel = {
  fromJson: <T>(json: Json): ResponseModel<T> => ({
    code: Number(JsonValue.intValue(json.code)),
    msg: textOf(json.msg),
    rows: (json.rows ?? undefined) as T | undefined,
    data: (json.data ?? undefined) as T | undefined,
    total: Number(JsonValue.intValue(json.total)),
    realNameAuth: json.realNameAuth === true,
  }),
};

/** The message for a reply that lacks its data: `msg`, or `otherwise` if `msg` is empty or reports success ("操作成功"). */
export function messageOr(msg: unknown, otherwise: string): string {
  const said = String(msg ?? '').trim();
  return /^([^不未没无]{0,4}成功[!！。]?|success|ok)?$/i.test(said) ? otherwise : said;
}

/** The reply with its list read as records; some calls answer with the list in `data`. */
export function withRows<T>(reply: ResponseModel, record: { fromJson: Reader<T> }) {
  const rows = asMaps(reply.rows ?? reply.data).map(record.fromJson);
  return { ...reply, rows, data: rows };
}

/** Like `withRows`, but prefers `data` to `rows`. */
export const withData = <T>(reply: ResponseModel, record: { fromJson: Reader<T> }) =>
  withRows({ ...reply, rows: reply.data ?? reply.rows }, record);

/** Returns the list in a payload, whose key differs between calls. */
export function rowsIn(payload: unknown): unknown[] {
  if (Array.isArray(payload)) return payload;
  if (!isMap(payload)) return [];
  const keys = ['rows', 'records', 'list', 'items', 'data'];
  return keys.map((key) => payload[key]).find(Array.isArray) ?? [];
}

/** The list's total in a payload; undefined if missing. */
export const totalIn = (payload: unknown): number | undefined => {
  const total = isMap(payload) ? parseInt64(String(payload.total ?? '')) : undefined;
  return total === undefined ? undefined : Number(total);
};

/** Reads one page of a list. Calls put the rows and the total either into the reply itself or into its `data`. */
export function pageOfRecords<T>(reply: ResponseModel, record: { fromJson: Reader<T> }) {
  const rows = Array.isArray(reply.rows) ? reply.rows : rowsIn(reply.data);
  return { rows: asMaps(rows).map(record.fromJson), total: totalIn(reply.data) ?? reply.total };
}
