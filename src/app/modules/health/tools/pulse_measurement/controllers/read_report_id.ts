import { asMap, type Int64, isMap, JsonValue } from '@/app/core/utils/json_value';

/** Where the answer to a start of a measurement may hold the id of its report, the likeliest first. */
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

/** The id of a pulse report, wherever in the server's answer it stands; 0 without one. */
export function readReportId(answer: unknown): Int64 {
  const id = JsonValue.intValue(answer);
  if (id > 0 || !isMap(answer)) return id;
  return firstId(inAnswer.map((key) => answer[key]));
}

/** The same for a row of the list. Only its first name counts: another may be the id of another record. */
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
