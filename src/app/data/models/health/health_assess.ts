/*
 * Turns the server's record of an assessment into a model and derives the texts for display from
 * it. The readers in the first argument of `model` accept several spellings of a key. The getters
 * in the second argument work on the fields read there, so `scoreText` depends on `score`, and
 * both time texts depend on `createTime`.
 */
import { type Model, model, readDate, realRule } from '@/app/core/utils/readers';
import { id, text, textOr } from './health_readers';

const real = realRule<undefined>({ pick: 'readable', fallback: undefined });
const two = (part: number) => String(part).padStart(2, '0');

/** An expert's assessment of somebody's health, with advice. */
export const HealthAssessModel = model(
  {
    id: id('id', 'assessId', 'assessmentId', 'cardId'),
    createTime: text('createTime', 'createDate', 'assessTime', 'time', 'date'),
    leaderName: text('leaderName', 'doctorName', 'expertName', 'assessorName', 'name'),
    leaderTitle: textOr('健康管家')('leaderTitle', 'doctorTitle', 'expertTitle', 'position', 'role'),
    cabinName: text('cabinName', 'orgName', 'houseName', 'clinicName'),
    score: (json) => {
      const score = real('score', 'healthScore', 'assessScore', 'totalScore')(json);
      // A missing score stays undefined and 0 stays 0, while 86.5 becomes 87.
      return score && Math.round(score);
    },
    title: textOr('健康评估')('title', 'assessTitle', 'name'),
    assessContent: text('assessContent', 'content', 'summary', 'assessResult', 'result', 'description'),
    suggEat: text('suggEat', 'dietAdvice', 'foodAdvice', 'diet', 'food', 'dietaryAdvice'),
    suggSport: text('suggSport', 'exerciseAdvice', 'sportAdvice', 'sportsAdvice', 'exercise', 'sport'),
    suggOther: text('suggOther', 'otherAdvice', 'sleepAdvice', 'lifeAdvice', 'other', 'remark', 'remarks'),
  },
  {
    get scoreText() {
      // `??` replaces only a missing score, so a score of 0 is shown as "0".
      return String(this.score ?? '--');
    },
    /** "2024-03-05" */
    get dateText() {
      return this.createTime.slice(0, 10);
    },
    /** "2024-03-05  02:07pm"; without a time of day only the date. */
    get historyTimeText() {
      const date = readDate(this.createTime);
      if (!date) return this.createTime || '--';
      // The text itself is tested, because a Date has an hour even where only a day was written.
      if (!/\d{1,2}:\d\d/.test(this.createTime)) return this.dateText;
      const hour = date.getHours();
      // `hour % 12` is 0 at midnight and at noon, which `|| 12` turns into 12: hour 0 gives 12am,
      // 14 gives 02pm.
      return `${this.dateText}  ${two(hour % 12 || 12)}:${two(date.getMinutes())}${hour < 12 ? 'am' : 'pm'}`;
    },
  },
);
export type HealthAssessModel = Model<typeof HealthAssessModel>;
