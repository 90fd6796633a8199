import { localTimeText } from '@/app/core/utils/common';
import { dayText } from '@/app/core/utils/days';
import { type Json, parseBool } from '@/app/core/utils/json_value';
import { countRule, intRule, listOf, type Model, model, readDate, textRule } from '@/app/core/utils/readers';
import { ActivityModel, activityStates, addressesIn } from './activity_model';

const text = textRule();
const filled = textRule({ pick: 'filled' });
const id = intRule();
const count = countRule();

export const CharityBannerModel = model({
  id: id('id'),
  url: text('url'),
  linkUrl: text('linkUrl'),
  linkType: count('linkType'),
  jumpType: count('jumpType'),
  orgActivityId: id('orgActivityId'),
});
export type CharityBannerModel = Model<typeof CharityBannerModel>;

/** Totals of the platform's volunteer work. */
export const CharityHomeStatisticsModel = model(
  {
    volunteerOrgNum: text('volunteerOrgNum'),
    volunteers: text('volunteers'),
    activities: text('activities'),
    helpTime: text('helpTime'),
  },
  {
    get helpHours(): string {
      return (Math.max(0, Number(this.helpTime) || 0) / 60).toFixed(2);
    },
  },
);
export type CharityHomeStatisticsModel = Model<typeof CharityHomeStatisticsModel>;

/** The resident's sign-in state at today's activity. */
export const CurrentSignInModel = model({
  activityId: id('activityId'),
  checkState: count('checkState'),
  checkTime: text('checkTime'),
});

const stateTexts = [
  '未发布',
  '审核中',
  '审核未通过',
  '审核通过，招募未开始',
  '招募中',
  '招募结束',
  '活动未开始',
  '活动已开始',
  '活动结束',
  '活动结束',
  '评选中',
  '评选结束',
];

/** An activity as lists show it. */
export const ActivityCardModel = model(
  {
    id: id('id'),
    title: filled('activityName', 'title'),
    orgName: filled('orgName', 'organizationName'),
    coverImage: (json) => filled('firstImg', 'coverImage')(json) || (addressesIn(json.images)[0] ?? ''),
    onlineCode: id('onlineCode'),
    status: text('activityState', 'status'),
    isOnline: (json) => text('hasOnlineActivity', 'onlineType')(json) === '1',
    onlineCount: text('onLineNum', 'regCount'),
    location: filled('county', 'locationName', 'locationDetail'),
    joinCount: text('realHelp', 'regCount', 'joinNum'),
    recruitCount: text('recruitingNum', 'recruitNumber'),
    starts: (json) => readDate(text('activityStartTime', 'startTime')(json)),
  },
  {
    get statusText(): string {
      return stateTexts[Number(this.status || -1)] ?? '';
    },
    get peopleText(): string {
      if (this.isOnline) return `参与人数：${this.onlineCount || 0}`;
      return this.joinCount || this.recruitCount ? `${this.joinCount || 0}/${this.recruitCount || 0}人` : '';
    },
    get dayText(): string {
      return this.starts ? dayText(this.starts) : '';
    },
  },
);
export type ActivityCardModel = Model<typeof ActivityCardModel>;

const detailStates = [
  '未发布',
  '待审核',
  '审核未通过',
  '报名未开始',
  '招募中',
  '报名已截止',
  '活动未开始',
  '活动进行中',
  '周期活动已结束',
  '活动已结束',
  '评选中',
  '评选结束',
];

const known = textRule({ pick: 'filled', nullText: true, trim: true });

/** The details of an activity, with the fields that signing in on site needs. */
export const CharityActivityModel = model(
  {
    about: ActivityModel.fromJson,
    cover: known('coverImage', 'firstImg'),
    isFollowed: (json) => parseBool(json.hasFocus),
    /** The resident takes part, and so can message the organisers. */
    isAdmitted: (json) => [4, 5, 6, 7, 9].includes(count('btnState', 'status', 'activityState')(json)),
    hasSignedUp: ({ btnState }) => [4, 5, 6, 7, 9].includes(Number(btnState ?? 0)),
    groupId: known('groupId'),
    /** Unlike `about.creatorName`, never the account that entered the activity. */
    contactName: known('creatorName', 'activityReleasePeople'),
    signInPlace: known('signInAddress', 'locationDetail', 'locationName'),
    latitude: (json) => Number(known('signInLatitude', 'checkPointLatitude')(json)) || 0,
    longitude: (json) => Number(known('signInLongitude', 'checkPointLongitude')(json)) || 0,
    signOutBefore: known('dailySignOutTime'),
    credit: known('rewardCredit'),
  },
  {
    /** Each picture once: the cover may be one of the others. */
    get pictures(): string[] {
      return [...new Set([...this.about.pathListList, this.cover])].filter(Boolean);
    },
    get stateText(): string {
      return detailStates[this.about.activityState] ?? '活动状态异常';
    },
    /** The resident takes part, and the activity isn't over. */
    get isExpected(): boolean {
      return this.hasSignedUp && this.about.activityState <= activityStates.running;
    },
    /** "2026-05-01 09:00-11:30"; with both dates if it takes several days. */
    get timeText(): string {
      const [from = '', until = ''] = [this.about.activityStartTime, this.about.activityEndTime].map(
        (date) => date && localTimeText(date).slice(0, 16),
      );
      if (from && from.slice(0, 10) === until.slice(0, 10)) return `${from}-${until.slice(11)}`;
      return [from, until].filter(Boolean).join('至');
    },
  },
);
export type CharityActivityModel = Model<typeof CharityActivityModel>;

const hoursOf = (minutes: string) => {
  const number = Number(minutes) || 0;
  return number > 0 ? (number / 60).toFixed(2) : '0';
};

const place =
  (...keys: string[]) =>
  (json: Json) =>
    keys
      .map((key) => text(key)(json))
      .filter(Boolean)
      .join(' ');

/** A volunteer organisation. */
export const CommunityOrgModel = model(
  {
    id: id('id', 'orgId'),
    logo: text('avatar', 'orgLogo', 'image', 'photo', 'cover'),
    isPublicOrg: (json) => text('orgType')(json) === '1',
    name: text('name', 'orgName', 'title'),
    locationText: place('province', 'city', 'county'),
    locationOrSummary: (json) => place('province', 'city')(json) || text('summary')(json),
    activityNum: text('activityNum'),
    volunteerHours: (json) => hoursOf(text('credibilityTime')(json)),
    allPeople: text('allPeople'),
    influence: text('influence'),
    orgIntroduce: text('orgIntroduce'),
    orgRegisterTypeName: text('orgRegisterTypeName'),
    activityList: listOf('activityList', ActivityCardModel),
  },
  {
    get tagText(): string {
      return this.orgRegisterTypeName || (this.isPublicOrg ? '公益组织' : '非公益组织');
    },
  },
);
export type CommunityOrgModel = Model<typeof CommunityOrgModel>;
