import { DioHttp, requireSignIn } from '@/app/core/utils/dio_http';
import { Failure } from '@/app/core/utils/failure';
import { type Int64, isMap, type Json } from '@/app/core/utils/json_value';
import { ActivityModel } from '@/app/data/models/activity_model';
import { CommunityNoticeModel } from '@/app/data/models/community_notice_model';
import { messageOr, withRows } from '@/app/data/models/response_model';
import { TokenService } from '@/app/data/services/token_service';

/**
 * The property manager's notices; with `isTop`, only the pinned ones. If there are none, the server may answer with an
 * error code and a text in `msg`. That isn't thrown: check `code`.
 */
export async function getCommunityNoticeList(page: number, limit: number, { isTop = false } = {}) {
  const queryParameters = { page, limit, ...(isTop && { top: 1 }) };
  const extra = { allowBusinessError: true };
  return withRows(
    await DioHttp.get('community/ad/findAdListPage', { queryParameters, extra }),
    CommunityNoticeModel,
  );
}

export async function getCommunityNoticeDetail(id: Int64): Promise<CommunityNoticeModel> {
  const { msg, data } = requireSignIn(await DioHttp.get(`community/ad/findAdById/${id}`));
  if (!isMap(data)) throw new Failure(messageOr(msg, '暂无详情'));
  return CommunityNoticeModel.fromJson(data);
}

/** Lists have an activity's state in `activityState`, the detail response has it in `status`. */
const ListedActivity = {
  fromJson: (json: Json) => ActivityModel.fromJson({ ...json, status: json.activityState ?? json.status }),
};

/** The estate's activities, the soonest first; `activityName` searches by name. */
export async function getCommunityActivityList(
  pageNum: number,
  pageSize: number,
  filter: { activityName?: string } = {},
) {
  const queryParameters = { pageNum, pageSize, ...filter };
  const extra = { allowBusinessError: true };
  const reply = await DioHttp.get('community/front/community/activity/list', { queryParameters, extra });
  // The server answers 500 when there are no activities.
  if (reply.code === 500) return withRows({ ...reply, rows: [], total: 0 }, ActivityModel);
  if (![0, 200, 401].includes(reply.code)) throw new Failure(reply.msg || '请求失败');
  return withRows(reply, ListedActivity);
}

export async function getCommunityActivityDetail(id: Int64): Promise<ActivityModel> {
  const queryParameters = { Id: id };
  const { msg, data, rows } = requireSignIn(
    await DioHttp.get('community/activity/findActivityById', { queryParameters }),
  );
  const activity = data ?? rows;
  if (!isMap(activity)) throw new Failure(messageOr(msg, '活动信息不存在'));
  return ActivityModel.fromJson(activity);
}

export interface ActivitySignUp {
  name: string;
  phone: string;
  /** Building and room. */
  buildingNumber: string;
  attendance: string;
  remark: string;
}

/** Resolves with the server's message. */
export async function joinCommunityActivity(
  { id, orgId, activityState }: ActivityModel,
  { name, phone, buildingNumber, attendance, remark }: ActivitySignUp,
): Promise<string> {
  // The server expects every key of its record.
  const open = [
    'activityMemberType',
    'createBy',
    'createTime',
    'del',
    'id',
    'params',
    'updateBy',
    'updateTime',
  ];
  const data = {
    ...Object.fromEntries(open.map((key) => [key, null])),
    activityState,
    attendance,
    buildingNumber,
    memberId: TokenService.userId,
    name,
    orgActivityId: id,
    orgId,
    phone,
    remark,
  };
  return (await DioHttp.post('community/orgActivityMember', { data, extra: { loading: true } })).msg;
}
