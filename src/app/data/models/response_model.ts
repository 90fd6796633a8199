import { asMaps, isMap, type Json, JsonValue, parseInt64 } from '@/app/core/utils/json_value';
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
    msg: String(json.msg ?? ''),
    rows: (json.rows ?? undefined) as T | undefined,
    data: (json.data ?? undefined) as T | undefined,
    total: Number(JsonValue.intValue(json.total)),
    realNameAuth: json.realNameAuth === true,
  }),
};

/**
 * What a reply says, for where it holds nothing. "操作成功" is then no reason: servers say it whenever a call went through.
 */
export function saidIn(msg: unknown, otherwise: string): string {
  const said = String(msg ?? '').trim();
  return /^([^不未没无]{0,4}成功[!！。]?|success|ok)?$/i.test(said) ? otherwise : said;
}

/** The reply with its list read as records; some calls answer with the list in `data`. */
export function withRows<T>(reply: ResponseModel, record: { fromJson: Reader<T> }) {
  const rows = asMaps(reply.rows ?? reply.data).map(record.fromJson);
  return { ...reply, rows, data: rows };
}

/** The same for calls whose `data` counts before their `rows`. */
export const withData = <T>(reply: ResponseModel, record: { fromJson: Reader<T> }) =>
  withRows({ ...reply, rows: reply.data ?? reply.rows }, record);

/** The rows of a list, wherever its call puts them. */
export function rowsIn(payload: unknown): unknown[] {
  if (Array.isArray(payload)) return payload;
  if (!isMap(payload)) return [];
  const keys = ['rows', 'records', 'list', 'items', 'data'];
  return keys.map((key) => payload[key]).find(Array.isArray) ?? [];
}

/** How many there are in all, where the payload says so. */
export const totalIn = (payload: unknown): number | undefined => {
  const total = isMap(payload) ? parseInt64(String(payload.total ?? '')) : undefined;
  return total === undefined ? undefined : Number(total);
};

/** One page of a list whose call puts it, and its total, sometimes here and sometimes there. */
export function pageOfRecords<T>(reply: ResponseModel, record: { fromJson: Reader<T> }) {
  const rows = Array.isArray(reply.rows) ? reply.rows : rowsIn(reply.data);
  return { rows: asMaps(rows).map(record.fromJson), total: totalIn(reply.data) ?? reply.total };
}
