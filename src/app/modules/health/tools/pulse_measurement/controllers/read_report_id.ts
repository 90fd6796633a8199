import { type Int64, isMap, JsonValue } from '@/app/core/utils/json_value';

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
/** In a row of the list, the visit comes last: it may be that of another measurement. */
const inRow = ['id', 'reportId', 'deviceReportId', 'visitId', 'report', 'reportData', 'data'];

function read(value: unknown, keys: string[]): Int64 {
  const id = JsonValue.intValue(value);
  if (id > 0 || !isMap(value)) return id;
  for (const key of keys) {
    const found = read(value[key], keys);
    if (found > 0) return found;
  }
  return 0;
}

/** The id of a pulse report, wherever in the server's answer it stands; 0 without one. */
export const readReportId = (answer: unknown) => read(answer, inAnswer);
export const readRowReportId = (row: unknown) => read(row, inRow);
