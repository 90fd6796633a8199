import type { PayWay } from '@/app/core/payment/pay_ways';
import { DioHttp, requireSignIn } from '@/app/core/utils/dio_http';
import { ensureDone, ensureSent } from '@/app/core/utils/ensure_done';
import { Failure } from '@/app/core/utils/failure';
import { asMap, asMaps, type Int64, isMap, type Json } from '@/app/core/utils/json_value';
import type { MapPoint } from '@/app/core/utils/map_projection';
import { intRule, type Reader, readDate, textRule } from '@/app/core/utils/readers';
import { wholeList } from '@/app/core/utils/whole_list';
import {
  ActivityCardModel,
  CharityActivityModel,
  CharityBannerModel,
  CharityHomeStatisticsModel,
  CommunityOrgModel,
  CurrentSignInModel,
} from '@/app/data/models/community_activity';
import { messageOr, type ResponseModel, withRows } from '@/app/data/models/response_model';
import {
  SocialAssistDetailModel,
  SocialAssistModel,
  SocialAssistStatisticsModel,
} from '@/app/data/models/social_assist';
import { payTypes } from './pay';

const changeExtra = { loading: true, changesData: true };
const loading = { extra: { loading: true } };

export const getCharityHomeStatistics = async () =>
  CharityHomeStatisticsModel.fromJson(
    (await DioHttp.get('community/home/getCharityHomeStatisticsAndBanner')).data,
  );

export async function getCharityBannerList(): Promise<CharityBannerModel[]> {
  const queryParameters = { type: 2, showType: 1 };
  const { data, rows } = await DioHttp.get('marketing/api/two/chat/banner/getBannerList', {
    queryParameters,
  });
  return asMaps(data ?? rows).map(CharityBannerModel.fromJson);
}

/** The values of `checkState` for a resident who has signed in. */
export const signedInStates = [2, 3];

/** The activity that the resident takes part in now, and whether they have signed in there. */
export const getCurrentSignIn = async () =>
  CurrentSignInModel.fromJson(
    requireSignIn(await DioHttp.get('community/activityMember/clickSignInButton')).data,
  );

/** The first activities, for a preview. */
export const getCharityActivityList = async () =>
  withRows(await DioHttp.get('community/front/activity/list'), ActivityCardModel).rows;

/** All activities, the nearest first where the place is known. */
export async function getCommunityFrontActivityList(
  { latitude, longitude }: MapPoint,
  page: number,
  limit: number,
) {
  const place = { ...(latitude && { latitude }), ...(longitude && { longitude }) };
  const queryParameters = { page, limit, ...place };
  return withRows(await DioHttp.get('community/front/activity/list', { queryParameters }), ActivityCardModel);
}

export type CommunityActivityListMode = 'mine' | 'followed';

/** The activities that the resident takes part in (`mine`, with `state` 0 for all) or follows (`followed`). */
export async function getCommunityActivities(
  mode: CommunityActivityListMode,
  state: number,
  page: number,
  limit: number,
) {
  const [path, queryParameters] =
    mode === 'mine'
      ? ['activityMember/getActivitiesByUserId', { page, limit, state }]
      : ['activity/getActivitiesByFocus', { page, limit }];
  return withRows(
    requireSignIn(await DioHttp.get(`community/${path}`, { queryParameters })),
    ActivityCardModel,
  );
}

/** Whether the resident takes part in an activity. Only checks their latest 50 activities. */
export const takesPart = async (activityId: Int64) =>
  (await getCommunityActivities('mine', 0, 1, 50)).rows.some(({ id }) => id === activityId);

export async function getCharityActivity(activityId: Int64): Promise<CharityActivityModel> {
  const { data, rows } = await DioHttp.get(`community/front/activity/${activityId}`);
  const activity = data ?? rows;
  if (!isMap(activity)) throw new Failure('未找到活动详情');
  return CharityActivityModel.fromJson(activity);
}

/** `known`: the resident was already signed up. With any other `status`, the server has refused. */
export const signUpStatuses = { done: 1, known: 2 };

export async function signUpCommunityActivity(
  activityId: Int64,
): Promise<{ status: number; message: string }> {
  const queryParameters = { activityId };
  const { data } = await ensureSent(() =>
    DioHttp.post('community/front/activity/reg', { queryParameters, ...loading }),
  );
  const { status, message } = asMap(data);
  return { status: Number(status ?? 0), message: messageOr(message, '报名失败') };
}

/** What a resident can follow, with the server's `type` for it. */
const followedTypes = { organisation: 1, activity: 2 };
export type Followed = keyof typeof followedTypes;

/** Whether the resident follows an organisation or activity; undefined if the server doesn't say. */
export async function getCommunityFocusStatus(id: Int64, kind: Followed): Promise<boolean | undefined> {
  const queryParameters = { orgId: String(id), type: followedTypes[kind] };
  const { data } = await DioHttp.get('community/focusOrg/hasFocusOrg', { queryParameters });
  return { 0: true, 1: false }[String(asMap(data).del)];
}

export const toggleCommunityFocus = (id: Int64, kind: Followed, on: boolean) =>
  DioHttp.get('community/focusOrg/focusOrg', {
    queryParameters: { orgId: String(id), state: on ? 1 : 0, type: followedTypes[kind] },
    extra: changeExtra,
  });

export async function getFollowedCommunityOrgs(page: number, limit: number) {
  const queryParameters = { page, limit, orgType: 1 };
  return withRows(
    await DioHttp.get('community/front/organization/list', { queryParameters }),
    CommunityOrgModel,
  );
}

export async function getCommunityOrgDetail(id: Int64): Promise<CommunityOrgModel> {
  const queryParameters = { Id: id };
  const { data, msg } = await DioHttp.get('community/info/getOrgInfoById', { queryParameters });
  if (!isMap(data)) throw new Failure(messageOr(msg, '未找到组织详情'));
  // Unlike in lists, the organisation's own name and logo are only under these keys.
  const own = { name: data.orgName ?? data.name, avatar: data.orgLogo ?? data.avatar };
  return CommunityOrgModel.fromJson({ ...data, ...own });
}

/** What the search finds, with the server's `type` for it. */
const searchTypes = { organisations: 1, activities: 2, projects: 3, helps: 4 };

/** Results are sorted by date, the newest first. Requests for help have their distance from `place`. */
export async function searchCommunityCharity<T>(
  keyword: string,
  kind: keyof typeof searchTypes,
  record: { fromJson: Reader<T> },
  place?: MapPoint,
): Promise<T[]> {
  const near = place && { lat: place.latitude, lon: place.longitude };
  const queryParameters = { keyword, type: searchTypes[kind], pageNum: 1, pageSize: 20, ...near };
  const { data, rows } = await DioHttp.get('community/front/charity/search', { queryParameters });
  return asMaps(rows ?? data)
    .sort((a, b) => timeOf(b) - timeOf(a) || Number(idOf(b) > idOf(a)) - Number(idOf(b) < idOf(a)))
    .map(record.fromJson);
}

const anyTime = textRule({ pick: 'filled' })(
  'createTime',
  'updateTime',
  'activityStartTime',
  'startTime',
  'publishTime',
);
const idOf = intRule()('id', 'orgId');
const timeOf = (json: Json) => readDate(anyTime(json))?.getTime() ?? 0;

/** Fundraising projects; `title` searches by name. */
export async function getSocialAssistHomeList(page: number, limit: number, title = '') {
  const queryParameters = { page, limit, title };
  return withRows(
    await DioHttp.get('community/social/getSocialInfos', { queryParameters }),
    SocialAssistModel,
  );
}

export const getSocialAssistHomeStatistics = async () =>
  SocialAssistStatisticsModel.fromJson((await DioHttp.get('community/social/statisticSocialHomeNum')).data);

/** `id` is the project's `detailId`. */
export const getSocialAssistDetail = async (id: string) =>
  SocialAssistDetailModel.fromJson(
    (await DioHttp.get('community/social/getSocialDetailInfo', { queryParameters: { id } })).data,
  );

export type SocialAssistRecordTab = 'issued' | 'donated';

/** The projects that the resident has started (`issued`), or their paid donations (`donated`). */
export async function getSocialAssistRecords(tab: SocialAssistRecordTab, page: number, limit: number) {
  const path = tab === 'issued' ? 'social/getSocialsByMemberId' : 'donate/getDonates';
  const queryParameters = { page, limit };
  return withRows(
    requireSignIn(await DioHttp.get(`community/${path}`, { queryParameters })),
    SocialAssistModel,
  );
}

export const offShelfSocialAssist = (id: string) =>
  ensureDone(
    () => DioHttp.get('community/social/offShelf', { queryParameters: { id }, extra: changeExtra }),
    async () => {
      const mine = await wholeList((page, size) => getSocialAssistRecords('issued', page, size));
      return mine.some((one) => one.id === id && one.isOffShelf);
    },
  );

/** Whether the resident's identity has been verified. */
export async function getSocialAssistRealNameStatus(): Promise<boolean> {
  const { realNameAuth, data, rows } = requireSignIn(await DioHttp.get('system/user/getInfo', loading));
  return realNameAuth || data === true || rows === true;
}

export interface Gift {
  /** The project's `id`, not its `detailId`. */
  projectId: string;
  /** In yuan, as it was typed. */
  money: string;
  message: string;
}

const orderId = textRule({ pick: 'filled' })('id', 'orderId');

/**
 * Creates a donation and resolves with its id. From the balance it is paid at once, which needs the pay password as
 * typed, not encrypted.
 */
export async function submitSocialAssistDonate(
  { projectId, money, message }: Gift,
  way: PayWay,
  payPassword = '',
) {
  const data = {
    autoId: projectId,
    money,
    content: message,
    type: String(payTypes[way]),
    ...(payPassword && { payPassword }),
  };
  return orderId(asMap((await DioHttp.post('community/donate/addSocialDonate', { data, ...loading })).data));
}

/** The data that opens WeChat or Alipay to pay for an existing donation. */
export async function getGiftPayment(way: 'wechat' | 'alipay', money: string, id: string): Promise<unknown> {
  const isWechat = way === 'wechat';
  const path = isWechat ? 'api/wechat/response/WXPaymentOrderCharity' : 'api/aliPay/response/aliPayCharity';
  const queryParameters = { money, [isWechat ? 'productId' : 'projectId']: id, type: 2 };
  return (await DioHttp.post(path, { queryParameters, extra: { loading: true, onlyReads: true } })).data;
}

/** How far the resident is with a charity activity that they take part in. */
export const signInStages = { expected: 0, signedIn: 1, signedOut: 2 };

/** `stage` is one of the `signInStages`. */
export async function getSignInStatus(activityId: Int64) {
  const queryParameters = { activityId };
  const { data } = requireSignIn(await DioHttp.get('community/front/orgActSign/status', { queryParameters }));
  const result = asMap(data);
  return { stage: Number(result.signStatus ?? 0), signInTime: result.signInTime, result };
}

/** Resolves with the server's data. Throws unless its `status` is 2, which means that the sign-in succeeded. */
export async function signInAtActivity(activityId: Int64, isCharity: boolean, point: MapPoint) {
  const place = { latitude: String(point.latitude), longitude: String(point.longitude) };
  const reply = isCharity
    ? await DioHttp.post('community/front/orgActSign/orgActSignIn', {
        data: { activityId, userSignInLatitude: place.latitude, userSignInLongitude: place.longitude },
      })
    : await DioHttp.get('community/activityCheck/userSignIn', {
        queryParameters: {
          activityId,
          checkPointLatitude: place.latitude,
          checkPointLongitude: place.longitude,
        },
        extra: { changesData: true },
      });
  // For charity activities, only the number 2 counts, not the text "2".
  return doneOr('签到失败', reply, isCharity ? (status) => status === 2 : undefined);
}

/** Without a position, the server gets the text "null" for a charity activity. */
export async function signOutOfActivity(activityId: Int64, isCharity: boolean, point?: MapPoint) {
  const reply = isCharity
    ? await DioHttp.post('community/front/orgActSign/orgActSignOut', {
        data: {
          activityId: String(activityId),
          userSignInLatitude: String(point?.latitude ?? null),
          userSignInLongitude: String(point?.longitude ?? null),
        },
      })
    : await DioHttp.get('community/activityCheck/userSignOut', {
        queryParameters: { activityId },
        extra: { changesData: true },
      });
  return doneOr('签退失败', reply);
}

const isTwo = (status: unknown) => Number(status) === 2;

function doneOr(failed: string, { data, rows, msg }: ResponseModel, isDone = isTwo) {
  const result = asMap(data ?? rows);
  if (!isDone(result.status)) throw new Failure(messageOr(result.message, messageOr(msg, failed)));
  return result;
}
