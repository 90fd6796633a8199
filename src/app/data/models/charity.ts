import { localTimeText } from '@/app/core/utils/common';
import { dayText } from '@/app/core/utils/days';
import { isMap, type Json, parseBool } from '@/app/core/utils/json_value';
import { countRule, intRule, listOf, type Model, model, readDate, textRule } from '@/app/core/utils/readers';
import { CommunityActiveModel } from './community_active_model';

const text = textRule();
const filled = textRule({ pick: 'filled' });
const id = intRule();
const count = countRule();

export const CharityBanner = model({
  id: id('id'),
  url: text('url'),
  linkUrl: text('linkUrl'),
  linkType: count('linkType'),
  jumpType: count('jumpType'),
  orgActivityId: id('orgActivityId'),
});
export type CharityBanner = Model<typeof CharityBanner>;

/** What the platform's volunteers have done so far. */
export const CharityStatistics = model(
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
export type CharityStatistics = Model<typeof CharityStatistics>;

/** Where the resident stands with the activity of the day. */
export const CheckIn = model({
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

/** Some calls send a list of addresses, others one text with commas. */
const pictures = ({ images }: Json): string[] =>
  (Array.isArray(images) ? images : String(images ?? '').split(',')).map(String).filter(Boolean);

/** An activity as lists show it. */
export const CharityActivity = model(
  {
    id: id('id'),
    title: filled('activityName', 'title'),
    orgName: filled('orgName', 'organizationName'),
    coverImage: (json) => filled('firstImg', 'coverImage')(json) || (pictures(json)[0] ?? ''),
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
export type CharityActivity = Model<typeof CharityActivity>;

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

/** One activity whole, with what signing in there needs. */
export const CharityActivityDetail = model(
  {
    about: CommunityActiveModel.fromJson,
    isFollowed: (json) => parseBool(json.hasFocus),
    /** The resident takes part, and may talk to those who run it. */
    isAdmitted: (json) => [4, 5, 6, 7, 9].includes(count('btnState', 'status', 'activityState')(json)),
    groupId: known('groupId'),
    signInPlace: known('signInAddress', 'locationDetail', 'locationName'),
    latitude: (json) => Number(known('signInLatitude', 'checkPointLatitude')(json)) || 0,
    longitude: (json) => Number(known('signInLongitude', 'checkPointLongitude')(json)) || 0,
    signOutBefore: known('dailySignOutTime'),
    credit: known('rewardCredit'),
  },
  {
    get stateText(): string {
      return detailStates[this.about.activityState] ?? '活动状态异常';
    },
    /** "2026-05-01 09:00-11:30"; what takes several days names the last one, too. */
    get timeText(): string {
      const [from = '', until = ''] = [this.about.activityStartTime, this.about.activityEndTime].map(
        (date) => date && localTimeText(date).slice(0, 16),
      );
      if (from && from.slice(0, 10) === until.slice(0, 10)) return `${from}-${until.slice(11)}`;
      return [from, until].filter(Boolean).join('至');
    },
  },
);
export type CharityActivityDetail = Model<typeof CharityActivityDetail>;

const hoursOf = (minutes: string) => {
  const number = Number(minutes) || 0;
  return number > 0 ? (number / 60).toFixed(2) : '0';
};

/** Volunteers who have got together. */
export const Organisation = model(
  {
    id: id('id', 'orgId'),
    logo: text('avatar', 'orgLogo', 'image', 'photo', 'cover'),
    isPublicOrg: (json) => text('orgType')(json) === '1',
    name: text('name', 'orgName', 'title'),
    region: (json) =>
      ['province', 'city', 'county']
        .map((key) => text(key)(json))
        .filter(Boolean)
        .join(' '),
    activityNum: text('activityNum'),
    volunteerHours: (json) => hoursOf(text('credibilityTime')(json)),
    allPeople: text('allPeople'),
    influence: text('influence'),
    text: text('orgIntroduce', 'summary'),
    orgRegisterTypeName: text('orgRegisterTypeName'),
    activityList: listOf('activityList', CharityActivity),
  },
  {
    get tagText(): string {
      return this.orgRegisterTypeName || (this.isPublicOrg ? '公益组织' : '非公益组织');
    },
  },
);
export type Organisation = Model<typeof Organisation>;

const projectStates = ['审核中', '募集中', '已驳回', '已下架', '已下架'];
const ownerActions: Record<string, string[]> = {
  0: ['审核进度'],
  1: ['受捐记录', '提现善款', '提现记录', '下架关闭'],
  2: ['重新修改', '驳回原因'],
  3: ['受捐记录', '提现善款'],
  4: ['受捐记录', '提现善款'],
};

const either = (first: string, second: string) => (json: Json) =>
  [text(first)(json), text(second)(json)].filter(Boolean).join(' / ');

/** Somebody in need and what neighbours have given for them; or one such gift, in the giver's records. */
export const AidProject = model(
  {
    id: text('id'),
    /** Opens its page; a gift has the key of its project. */
    autoId: text('autoId'),
    projectId: text('projectId'),
    title: text('title'),
    createTime: text('createTime'),
    name: text('name'),
    avatar: text('avatar'),
    lifePics: ({ lifePics }) => (Array.isArray(lifePics) ? lifePics : []).map(String).filter(Boolean),
    socialLifePic: text('socialLifePic'),
    state: text('state'),
    realMoney: text('realMoney'),
    targetMoney: text('targetMoney'),
    moneyNum: text('moneyNum'),
    content: text('content'),
    /** Of a gift: yuan, and the points earned with it. */
    money: text('money'),
    liNum: text('liNum'),
    patient: (json): [string, string][] => [
      ['患者姓名', text('patientName')(json)],
      ['所患疾病', text('patientSickness')(json)],
      ['与患者关系', text('patientRelation')(json)],
    ],
    means: (json): [string, string][] => [
      ['房产情况', either('houseNum', 'housePrice')(json)],
      ['车产情况', either('carNum', 'carPrice')(json)],
      ['家庭收入', text('income')(json)],
      ['金融资产', text('financial')(json)],
      ['负债情况', text('liabilities')(json)],
      ['低保户', text('lowIncome')(json)],
      ['贫困户', text('poor')(json)],
      ['社保', text('socialSecurity')(json)],
      ['人寿保险', text('lifeInsurance')(json)],
    ],
  },
  {
    get imageUrl(): string {
      return this.lifePics[0] ?? this.socialLifePic;
    },
    /** From 0 to 1. */
    get progress(): number {
      const goal = Number(this.targetMoney) || 0;
      return goal > 0 ? Math.max(0, Math.min(1, (Number(this.realMoney) || 0) / goal)) : 0;
    },
    get statusText(): string {
      return projectStates[Number(this.state || -1)] ?? '';
    },
    get isOffShelf(): boolean {
      return ['3', '4'].includes(this.state);
    },
    get issueActions(): string[] {
      return ownerActions[this.state] ?? [];
    },
    get detailId(): string {
      return this.autoId || this.id;
    },
  },
);
export type AidProject = Model<typeof AidProject>;

export const AidStatistics = model({
  socialTotalMoney: text('socialTotalMoney'),
  socialTotalNum: text('socialTotalNum'),
  isRealm: (json) => text('isRealm')(json) === '1',
});
export type AidStatistics = Model<typeof AidStatistics>;

const Proof = model({ name: text('name'), content: text('content') });
const Transfer = model({
  name: filled('name', 'memberName', 'userName'),
  money: filled('money', 'withdrawMoney'),
  content: text('content'),
  time: filled('createTime', 'time'),
});
export type Transfer = Model<typeof Transfer>;

export const AidProjectDetail = model({
  social: ({ social }) => AidProject.fromJson(social),
  withdraws: listOf('socialWithdraws', Transfer),
  donates: listOf('socialDonates', Transfer),
  proofCount: ({ proves }) => (isMap(proves) ? text('num')(proves) : ''),
  proofs: ({ proves }) => (isMap(proves) ? listOf('list', Proof)(proves) : []),
});
export type AidProjectDetail = Model<typeof AidProjectDetail>;
