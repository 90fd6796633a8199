import { asMaps, type Json } from '@/app/core/utils/json_value';
import { type Model, model } from '@/app/core/utils/readers';
import { text } from './health_readers';

const HealthSelfExamDetailItem = model({
  title: text('title', 'name', 'label', 'type', 'standard'),
  value: text('value', 'content', 'result', 'description', 'text'),
});
export type HealthSelfExamDetailItem = Model<typeof HealthSelfExamDetailItem>;

const items =
  (...keys: string[]) =>
  (json: Json) =>
    asMaps(keys.map((key) => json[key]).find(Array.isArray))
      .map(HealthSelfExamDetailItem.fromJson)
      .filter(({ title, value }) => title || value);

/** The analysis of a photo of a tongue, a face or an eye. */
export const HealthSelfExamDetailModel = model(
  {
    name: text('name', 'title', 'reportTitle', 'examName', 'diagnosisName'),
    totalScore: text('total_score', 'totalScore', 'score', 'healthScore'),
    level: text('level', 'grade', 'healthLevel'),
    bodyAnalysis: items('body_analysis', 'bodyAnalysis'),
    recognitionResult: items('recognition_result', 'recognitionResult'),
    healthAdvice: items('health_advice', 'healthAdvice'),
  },
  {
    get hasContent() {
      return [this.bodyAnalysis, this.recognitionResult, this.healthAdvice].some((list) => list.length > 0);
    },
  },
);
export type HealthSelfExamDetailModel = Model<typeof HealthSelfExamDetailModel>;
