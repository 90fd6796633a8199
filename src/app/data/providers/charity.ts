import type { PayWay } from '@/app/core/payment/pay_ways';
import { DioHttp, signedIn } from '@/app/core/utils/dio_http';
import { asMap, asMaps } from '@/app/core/utils/json_value';
import { textRule } from '@/app/core/utils/readers';
import {
  AidProject,
  AidProjectDetail,
  AidStatistics,
  CharityActivity,
  CharityBanner,
  CharityStatistics,
  CheckIn,
} from '@/app/data/models/charity';
import { withRows } from '@/app/data/models/response_model';

const acts = { loading: true, acts: true };
const loading = { extra: { loading: true } };

export const getCharityHomeStatistics = async () =>
  CharityStatistics.fromJson((await DioHttp.get('community/home/getCharityHomeStatisticsAndBanner')).data);

export async function getCharityBanners(): Promise<CharityBanner[]> {
  const queryParameters = { type: 2, showType: 1 };
  const { data, rows } = await DioHttp.get('marketing/api/two/chat/banner/getBannerList', {
    queryParameters,
  });
  return asMaps(data ?? rows).map(CharityBanner.fromJson);
}

export const getCheckIn = async () =>
  CheckIn.fromJson(signedIn(await DioHttp.get('community/activityMember/clickSignInButton')).data);

/** The first activities, for a preview. */
export const getCharityActivities = async () =>
  withRows(await DioHttp.get('community/front/activity/list'), CharityActivity).rows;

/** Projects that raise money; `title` finds some by their name. */
export async function getAidProjects(page: number, limit: number, title = '') {
  const queryParameters = { page, limit, title };
  return withRows(await DioHttp.get('community/social/getSocialInfos', { queryParameters }), AidProject);
}

export const getAidStatistics = async () =>
  AidStatistics.fromJson((await DioHttp.get('community/social/statisticSocialHomeNum')).data);

/** `id` is the project's `detailId`. */
export const getAidProject = async (id: string) =>
  AidProjectDetail.fromJson(
    (await DioHttp.get('community/social/getSocialDetailInfo', { queryParameters: { id } })).data,
  );

/** The projects that the resident has started. */
export async function getMyAidProjects(page: number, limit: number) {
  const queryParameters = { page, limit };
  return withRows(
    signedIn(await DioHttp.get('community/social/getSocialsByMemberId', { queryParameters })),
    AidProject,
  );
}

/** What the resident has given. Only what is paid is there. */
export async function getMyGifts(page: number, limit: number) {
  const queryParameters = { page, limit };
  return withRows(
    signedIn(await DioHttp.get('community/donate/getDonates', { queryParameters })),
    AidProject,
  );
}

export const takeAidProjectDown = (id: string) =>
  DioHttp.get('community/social/offShelf', { queryParameters: { id }, extra: acts });

/** Whether the resident has shown who they are. */
export async function isRealNameVerified(): Promise<boolean> {
  const { realNameAuth, data, rows } = signedIn(await DioHttp.get('system/user/getInfo', loading));
  return realNameAuth || data === true || rows === true;
}

export interface Gift {
  /** The project's `id`, not the key of its page. */
  projectId: string;
  /** In yuan, as it was typed. */
  money: string;
  message: string;
}

const payTypes = { balance: 1, wechat: 2, alipay: 3 };
const orderId = textRule({ pick: 'filled' })('id', 'orderId');

/** Answers the id of the gift. The balance pays with it, and needs the password as it was typed. */
export async function makeGift({ projectId, money, message }: Gift, way: PayWay, payPassword = '') {
  const data = {
    autoId: projectId,
    money,
    content: message,
    type: String(payTypes[way]),
    ...(payPassword && { payPassword }),
  };
  return orderId(asMap((await DioHttp.post('community/donate/addSocialDonate', { data, ...loading })).data));
}

/** What opens WeChat or Alipay for a gift that is there already. */
export async function getGiftPayment(way: 'wechat' | 'alipay', money: string, id: string): Promise<unknown> {
  const isWechat = way === 'wechat';
  const path = isWechat ? 'api/wechat/response/WXPaymentOrderCharity' : 'api/aliPay/response/aliPayCharity';
  const queryParameters = { money, [isWechat ? 'productId' : 'projectId']: id, type: 2 };
  return (await DioHttp.post(path, { queryParameters, ...loading })).data;
}
