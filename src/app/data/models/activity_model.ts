import { dayText, hourText } from '@/app/core/utils/days';
import type { Json } from '@/app/core/utils/json_value';
import { countRule, intRule, type Model, model, readDate, textRule } from '@/app/core/utils/readers';

const text = textRule({ nullText: true });
const filled = textRule({ pick: 'filled', nullText: true, trim: true });
/** Keeps outer blanks, unlike `filled`. */
const written = textRule({ pick: 'filled', nullText: true });
const id = intRule();
const count = countRule();

const date =
  (...keys: string[]) =>
  (json: Json) =>
    readDate(text(...keys)(json));

/** One part of `locationName` ("山东省-威海市-环翠区"), or else the field `key`. */
const placePart = (part: number, key: string) => (json: Json) =>
  text('locationName')(json)
    .split('-')
    .map((one) => one.trim())
    .filter(Boolean)[part] ?? text(key)(json);

/** Some calls send a list of addresses, others one text with commas between them. */
export const addressesIn = (value: unknown): string[] =>
  (Array.isArray(value) ? value : String(value ?? '').split(','))
    .map((url) => String(url ?? '').trim())
    .filter(Boolean);

function pictures(json: Json): string[] {
  const images = addressesIn(json.images);
  if (images.length > 0) return images;
  const cover = filled('coverImage', 'firstImg')(json);
  return cover ? [cover] : addressesIn(json.pathList);
}

export const activityStates = {
  recruiting: 4,
  running: 7,
};

const stateTexts = [
  '未发布',
  '审核中',
  '审核未通过',
  '招募未开始',
  '招募中',
  '招募结束',
  '活动未开始',
  '进行中',
  '已结束',
  '已结束',
  '评选中',
  '评选结束',
];

const timeOf = (time?: Date) => time && hourText(time);

/** "a至b"; a missing end is "--". Empty when both are missing. */
const span = (from: string | undefined, to: string | undefined, between: string) =>
  from || to ? `${from ?? '--'}${between}${to ?? '--'}` : '';

/** An activity of the estate or of its charities. Field names differ between server calls. */
export const ActivityModel = model(
  {
    id: id('id'),
    orgId: id('orgId', 'organizationId'),
    activityName: written('title', 'activityName'),
    orgName: text('orgName', 'organizationName'),
    activityContent: written('content', 'activityContent'),
    creatorName: text('creatorName', 'activityReleasePeople', 'createBy'),
    createBy: text('createBy'),
    contact: text('contactInfo', 'activityReleasePhone'),
    createTime: text('createTime'),
    pathListList: pictures,
    activityState: count('status', 'activityState'),
    activityTypeId: count('activityTypeId', 'activityMode'),
    mode: count('activityMode'),
    activityTypeName: filled('activityTypeName', 'activityType', 'activityTypeText'),
    publicBenefit: (json) => countRule({ fallback: 1 })('isPublicWelfare')(json) === 1,
    province: placePart(0, 'province'),
    city: placePart(1, 'city'),
    county: placePart(2, 'county'),
    activityAddress: text('activityAddress', 'locationDetail'),
    activityAddressDetail: text('activityAddressDetail', 'signInAddress'),
    recruitingStart: date('recruitStartTime', 'recruitingStart'),
    recruitingEnd: date('recruitEndTime', 'recruitingEnd'),
    activityStartTime: date('startTime', 'activityStartTime'),
    activityEndTime: date('endTime', 'activityEndTime'),
    week: text('week'),
    recruitingNum: count('recruitingNum', 'recruitNumber'),
    realHelp: count('realHelp', 'regCount', 'actualJoinNum', 'actualNum', 'joinNum'),
    /**
     * The first count other than 0: admitted (`checkNum`), present (`realHelp`) or online (`onLineNum`). `regCount`,
     * which counts everybody, replaces a missing one.
     */
    signedUpNum: (json) =>
      ['checkNum', 'realHelp', 'onLineNum'].map((key) => count(key, 'regCount')(json)).find(Boolean) ?? 0,
    isOnline: (json) => count('hasOnlineActivity', 'onlineType')(json) === 1,
    onLineNum: text('onLineNum', 'regCount'),
  },
  {
    get displayName(): string {
      return this.activityName || this.orgName;
    },
    get stateText(): string {
      return stateTexts[this.activityState] ?? String(this.activityState);
    },
    get typeName(): string {
      return this.activityTypeName || ({ 1: '线上活动', 2: '线下活动' }[this.mode] ?? '');
    },
    /** Has the type's number if it has no name. */
    get typeText(): string {
      return this.typeName || (this.activityTypeId ? String(this.activityTypeId) : '');
    },
    get address(): string {
      return this.province + this.city + this.county + this.activityAddress + this.activityAddressDetail;
    },
    get people(): string {
      return (this.isOnline && this.onLineNum) || String(Math.max(0, this.realHelp));
    },
    get dayText(): string {
      return this.activityStartTime ? dayText(this.activityStartTime) : '';
    },
    /** "09:30-11:00" */
    get hoursText(): string {
      return span(timeOf(this.activityStartTime), timeOf(this.activityEndTime), '-');
    },
    get signUpText(): string {
      const { recruitingStart: from, recruitingEnd: until } = this;
      return span(from && dayText(from), until && dayText(until), '至');
    },
  },
);
export type ActivityModel = Model<typeof ActivityModel>;
