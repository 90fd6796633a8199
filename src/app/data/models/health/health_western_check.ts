import { asMap, asMaps, isMap, type Json } from '@/app/core/utils/json_value';
import { type Model, model } from '@/app/core/utils/readers';
import { text, textOr } from './health_readers';

export const HealthWesternCheckRecordModel = model({
  /** As text, because it needn't be a number. */
  id: text('id', 'reportId', 'healthReportId'),
  title: textOr('西医检测记录')('title', 'reportTitle', 'reportName', 'name'),
  reportDate: text('reportDate', 'checkDate', 'examDate', 'date', 'createTime'),
});
export type HealthWesternCheckRecordModel = Model<typeof HealthWesternCheckRecordModel>;

/** One line of a report. */
export const HealthWesternCommonItem = model(
  {
    title: text('title', 'name'),
    value: text('value', 'content'),
    standard: text('standard', 'reference'),
    result: text('result'),
  },
  {
    /** Laboratories have many words for a value that is off: "轻度升高", "低于正常", "弱阳性", "H". "目前未见异常" is fine. */
    get isOff() {
      return /^[^未无不]*(偏|异常|不正常|高|低|阳性|[↑↓+])|^[HL]+$/.test(this.result);
    },
  },
);
export type HealthWesternCommonItem = Model<typeof HealthWesternCommonItem>;

/** The server also sends `CTReport` as `ctReport`, and so on. */
const spellings = (key: string) => [
  key,
  key.replace(/^[A-Z]+(?=[A-Z][a-z]|$)|^[A-Z]/, (start) => start.toLowerCase()),
];
const lines = (key: string) => (json: Json) =>
  asMaps(
    spellings(key)
      .map((one) => json[one])
      .find(Array.isArray),
  ).map(HealthWesternCommonItem.fromJson);
const words = (key: string) => text(...spellings(key));
const part = (json: Json, key: string) =>
  asMap(
    spellings(key)
      .map((one) => json[one])
      .find(isMap),
  );

const HealthWesternInstrumentModel = model({
  CTReport: words('CTReport'),
  CTReportAnalysis: words('CTReportAnalysis'),
  ultrasoundReport: words('UltrasoundReport'),
  ultrasoundReportAnalysis: words('UltrasoundReportAnalysis'),
  NMRReport: words('NMRReport'),
  NMRReportAnalysis: words('NMRReportAnalysis'),
});

const HealthWesternLaboratoryModel = model({
  CBCReport: lines('CBCReport'),
  CBCReportAnalysis: words('CBCReportAnalysis'),
  urinalysisReport: lines('UrinalysisReport'),
  urinalysisReportAnalysis: words('UrinalysisReportAnalysis'),
  biochemistryReport: lines('BiochemistryReport'),
  biochemistryReportAnalysis: words('BiochemistryReportAnalysis'),
});

/** Returns the results of a report, with or without `qzReportResult` and `resultData` around them. */
function resultOf(json: Json): Json {
  const first = Array.isArray(json.qzReportResult) ? json.qzReportResult[0] : undefined;
  const holder = isMap(first) ? first : json;
  return isMap(holder.resultData) ? holder.resultData : holder;
}

const inResult =
  <T>(read: (json: Json) => T) =>
  (json: Json) =>
    read(resultOf(json));

/** The results of a Western medical check-up. */
export const HealthWesternCheckDetailModel = model({
  totalScore: inResult(text('total_score', 'totalScore', 'score')),
  level: inResult(text('level')),
  avatar: (json) => text('avatar')(json) || text('avatar', 'imageUrl', 'headUrl')(resultOf(json)),
  /** Name of the person whose archive it is. */
  fileName: (json) =>
    text('fileName', 'filename')(json) ||
    text('fileName', 'filename', 'name', 'nickName', 'nickname')(resultOf(json)),
  constitutionAnalysis: inResult(lines('ConstitutionAnalysis')),
  healthRecommendations: inResult(lines('HealthRecommendations')),
  physicalExaminations: inResult(lines('PhysicalExaminations')),
  instrumentTests: inResult((json) => HealthWesternInstrumentModel.fromJson(part(json, 'InstrumentTests'))),
  laboratoryReports: inResult((json) =>
    HealthWesternLaboratoryModel.fromJson(part(json, 'LaboratoryReports')),
  ),
});
export type HealthWesternCheckDetailModel = Model<typeof HealthWesternCheckDetailModel>;
