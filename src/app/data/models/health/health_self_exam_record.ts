import { asMap, type Json } from '@/app/core/utils/json_value';
import { type Model, model } from '@/app/core/utils/readers';
import { id, text } from './health_readers';

/** The kinds of self-exam photos. `number` is the `type` in the request for their records. */
export const selfExams = {
  eye: { number: 0, title: '中医眼诊记录' },
  face: { number: 1, title: '中医面诊记录' },
  tongue: { number: 2, title: '中医舌诊记录' },
};
export type SelfExam = keyof typeof selfExams;

const HealthSelfExamRecord = model({
  id: id('id', 'reportId', 'assessId', 'logId'),
  title: text('title', 'name', 'reportTitle', 'reportName', 'examName', 'diagnosisName'),
  content: text('content', 'summary', 'result', 'reportContent', 'diagnosisResult', 'answer', 'description'),
  imageUrl: text(
    'imageUrl',
    'imgUrl',
    'cover',
    'coverUrl',
    'fileUrl',
    'photoUrl',
    'faceUrl',
    'tongueUrl',
    'eyeUrl',
    'url',
  ),
  detectTime: text('detectTime', 'testTime', 'createTime', 'updateTime', 'time'),
  /** The whole record: some contain their report and have no id to fetch it by. */
  raw: (json): Json => asMap(json),
});
export type HealthSelfExamRecordModel = Model<typeof HealthSelfExamRecord>;

/** Records don't contain their kind, so `of` takes the one that was requested. */
export const HealthSelfExamRecordModel = {
  of: (exam: SelfExam) => ({
    fromJson(json: unknown): HealthSelfExamRecordModel {
      const record = HealthSelfExamRecord.fromJson(json);
      return HealthSelfExamRecord.with(record, { title: record.title || selfExams[exam].title });
    },
  }),
};
