import { type Int64, isMap, JsonValue } from '@/app/core/utils/json_value';

const idKeys = ['id', 'reportId', 'visitId', 'deviceReportId'];
const innerKeys = ['data', 'rows', 'result', 'report', 'reportData'];

/** The id of a pulse report, wherever in the server's answer it stands; 0 without one. */
export function readReportId(value: unknown): Int64 {
  const id = JsonValue.intValue(value);
  if (id > 0 || !isMap(value)) return id;
  for (const key of [...idKeys, ...innerKeys]) {
    const found = readReportId(value[key]);
    if (found > 0) return found;
  }
  return 0;
}
