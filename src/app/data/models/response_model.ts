import { asMaps, type Json, JsonValue } from '@/app/core/utils/json_value';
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

/** The reply with its list read as records; some calls answer with the list in `data`. */
export function withRows<T>(reply: ResponseModel, record: { fromJson: Reader<T> }) {
  const rows = asMaps(reply.rows ?? reply.data).map(record.fromJson);
  return { ...reply, rows, data: rows };
}
