import { DioHttp, signedIn } from '@/app/core/utils/dio_http';
import { asMap, type Int64, type Json, JsonValue } from '@/app/core/utils/json_value';
import type { MapPoint } from '@/app/core/utils/map_projection';
import {
  Help,
  HelpApplicant,
  HelpApplication,
  HelpBalance,
  HelpDetail,
  HelpDraft,
  HelperProfile,
  HelpMessage,
  HelpProject,
  OwnApplication,
  PublishedHelp,
} from '@/app/data/models/mutual_help';
import { withRows } from '@/app/data/models/response_model';

const area = 'community/charityCircum';
const loading = { extra: { loading: true } };

/** The server wants texts, and an empty one for a place that nobody knows. */
const coordinates = ({ latitude, longitude }: MapPoint) => ({
  lat: latitude ? String(latitude) : '',
  lon: longitude ? String(longitude) : '',
});

/** These calls change something, though they are GETs. */
const act = (name: string, queryParameters: Json) =>
  DioHttp.get(`${area}/${name}`, { queryParameters, extra: { loading: true, acts: true } });

interface Around {
  /** 0 for every kind. */
  helpType?: number;
  place: MapPoint;
  /** In metres; 0 has no limit. */
  radius?: number;
  page?: number;
  limit?: number;
}

export async function getHelpsAround({ helpType = 0, place, radius = 0, page = 1, limit = 10 }: Around) {
  const queryParameters = {
    state: 0,
    ...(helpType !== 0 && { helpType }),
    ...coordinates(place),
    ...{ meter: radius, page, limit, title: '' },
  };
  return withRows(await DioHttp.get(`${area}/getCircumListForDistance`, { queryParameters }), Help);
}

export async function getHelp(circumId: Int64, place: MapPoint): Promise<HelpDetail> {
  const queryParameters = { circumId, ...coordinates(place) };
  return HelpDetail.fromJson((await DioHttp.get(`${area}/getCircumByIdentity`, { queryParameters })).data);
}

export const getHelpApplicants = async (circumId: Int64) =>
  withRows(
    await DioHttp.get(`${area}/getHelpListByCircumId`, { queryParameters: { circumId } }),
    HelpApplicant,
  ).rows;

/** 2: who applied; 3: comments. */
export type MessageKind = 2 | 3;

export async function getHelpMessages(circumId: Int64, type: MessageKind, page: number, limit: number) {
  const queryParameters = { circumId, limit, page, type, state: 0 };
  return withRows(
    await DioHttp.get('community/circumResponse/getParentResponseMsgList', { queryParameters }),
    HelpMessage,
  );
}

export const addHelpComment = (circumId: Int64, content: string) =>
  DioHttp.post('community/circumResponse/addResponseMsg', {
    data: { parentId: 0, circumId, msgType: 3, content },
    ...loading,
  });

export const applyForHelp = (circumId: Int64, content: string) => act('applyForHelp', { circumId, content });
export const cancelApplication = (circumId: Int64) => act('cancelHelp', { circumId });
export const signInToHelp = (circumId: Int64, place: MapPoint) =>
  act('signHelp', { circumId, ...coordinates(place) });
export const agreeToHelper = (responseId: Int64) => act('agreeHelp', { responseId });
export const refuseHelper = (responseId: Int64, refuseContent: string) =>
  act('refuseHelp', { responseId, refuseContent });
/** 1 shares the reward out by who signed in, 2 by all places. */
export const finishHelp = (circumId: Int64, giveMoneyType: 1 | 2) =>
  act('finishHelp', { circumId, giveMoneyType });
export const finishVolunteerCall = (circumId: Int64) => act('finishHelpForVolunteer', { circumId });
export const settleHelp = (circumId: Int64, responseId: Int64, settleMoneyCode: string) =>
  act('giveMoneyByHelpPeople', { circumId, responseId, settleMoneyCode });
export const closeHelp = (circumId: Int64) => act('cancelCircum', { circumId });

export async function getHelpDraft(): Promise<HelpDraft | undefined> {
  const draft = asMap(signedIn(await DioHttp.get(`${area}/getNoPublishCircum`, loading)).data);
  return Object.keys(draft).length > 0 ? HelpDraft.fromJson(draft) : undefined;
}

export const saveHelpDraft = (data: Json) =>
  DioHttp.post(`${area}/addOrUpdateNoPublishCircum`, { data, ...loading });

export const publishHelp = async (data: Json) =>
  PublishedHelp.fromJson((await DioHttp.post(`${area}/addCircum`, { data, ...loading })).data);

/** The password is the encrypted one, for the balance only. */
export async function payForHelp(circumId: Int64, payChannel: string, payPassword: string): Promise<unknown> {
  const data = { circumId, payChannel, ...(payPassword && { payPassword }) };
  return (await DioHttp.post(`${area}/payCircum`, { data, ...loading })).data;
}

export type HelpSide = 'published' | 'applied';

export async function getHelpProjects(side: HelpSide, state: number, page: number, limit: number) {
  const name = {
    published: 'getCircumListForPublishPeople',
    applied: 'getResponseListForResponsePeople',
  };
  const queryParameters = { state, page, limit };
  return withRows(signedIn(await DioHttp.get(`${area}/${name[side]}`, { queryParameters })), HelpProject);
}

/** Whether the server has the money for a request. Nothing that WeChat or Alipay say on the phone proves it. */
export async function isHelpPaid(circumId: Int64): Promise<boolean> {
  const { rows } = await getHelpProjects('published', 3, 1, 10);
  return rows.some(({ id }) => id === circumId);
}

export async function getHelperProjects(memberId: Int64, state: number, page: number, limit: number) {
  const queryParameters = { memberId, state, page, limit };
  return withRows(
    await DioHttp.get('community/circumResponse/getCircumListForPeopleInfo', { queryParameters }),
    HelpProject,
  );
}

export async function getHelperProfile(memberId: Int64): Promise<HelperProfile> {
  const queryParameters = { memberId, state: 2 };
  const { data } = await DioHttp.get('community/circumResponsePeople/getPeopleInfoByMemberId', {
    queryParameters,
  });
  return HelperProfile.fromJson(data);
}

export const getHelpBalances = async (circumId: Int64) =>
  withRows(
    await DioHttp.get(`${area}/getBalanceListForCompleted`, {
      queryParameters: { circumId, page: 1, limit: 50 },
    }),
    HelpBalance,
  ).rows;

/** What the publisher has to answer; `state` 0 for all. */
export const getHelpApplications = async (circumId: Int64, state: number) =>
  withRows(
    await DioHttp.get('community/circumResponse/getParentResponseMsgList', {
      queryParameters: { circumId, limit: 50, page: 1, type: 2, state },
    }),
    HelpApplication,
  ).rows;

export async function getOwnApplication(circumId: Int64, responseId: Int64): Promise<OwnApplication> {
  const queryParameters = { circumId, responseId };
  return OwnApplication.fromJson(
    signedIn(await DioHttp.get(`${area}/getResponseInfoForResponsePeople`, { queryParameters })).data,
  );
}

/** The id of whatever a page was opened for: callers send numbers and texts, under one of these keys. */
export const idIn = (args: unknown, ...keys: string[]): Int64 => {
  const map = asMap(args);
  return JsonValue.intValue(
    keys.map((key) => map[key]).find((value) => value !== undefined && value !== null),
  );
};
