import { asMap, type Int64, isMap, JsonValue } from '@/app/core/utils/json_value';

/** Keys that may hold the report's id in the response to starting a measurement, the likeliest first. */
const inAnswer = [
  'id',
  'reportId',
  'visitId',
  'deviceReportId',
  'data',
  'rows',
  'result',
  'report',
  'reportData',
];

/** Finds the id of a pulse report in a response, at any depth. Returns 0 if there is none. */
export function readReportId(answer: unknown): Int64 {
  const id = JsonValue.intValue(answer);
  if (id > 0 || !isMap(answer)) return id;
  return firstId(inAnswer.map((key) => answer[key]));
}

/** Like `readReportId`, for a list row. Only the first id that is set counts: others may mean other records. */
export function readRowReportId(row: unknown): Int64 {
  const { id, reportId, deviceReportId, visitId, report, reportData, data } = asMap(row);
  const own = JsonValue.intValue(id ?? reportId ?? deviceReportId ?? visitId);
  return own > 0 ? own : firstId([report, reportData, data].filter(isMap), readRowReportId);
}

function firstId(values: unknown[], read = readReportId): Int64 {
  for (const value of values) {
    const id = read(value);
    if (id > 0) return id;
  }
  return 0;
}
