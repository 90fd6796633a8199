import { DioHttp } from '@/app/core/utils/dio_http';
import { CommunityMaintenanceRequestModel } from '@/app/data/models/community_maintenance_request_model';
import { withRows } from '@/app/data/models/response_model';

/** The resident's repair requests with one status: 0 is waiting, 1 is done. */
export async function getMaintenanceRequestList(status: 0 | 1, pageNum: number, pageSize: number) {
  const queryParameters = { pageNum, pageSize, status };
  return withRows(
    await DioHttp.get('community/repairOrder/list', { queryParameters }),
    CommunityMaintenanceRequestModel,
  );
}

/** Fields that the server fills in itself. They are sent as null, because it expects every key of its record. */
const open = [
  'communityId',
  'communityName',
  'createBy',
  'createTime',
  'feedbackDescription',
  'feedbackImages',
  'feedbackTime',
  'id',
  'orderNo',
  'paramsKeyKey',
  'phone',
  'remark',
  'status',
  'updateBy',
  'updateTime',
  'userId',
];

export async function publishMaintenanceRequest({
  faultType,
  address,
  description,
  pictures,
}: Pick<CommunityMaintenanceRequestModel, 'faultType' | 'address' | 'description' | 'pictures'>) {
  const data = {
    ...Object.fromEntries(open.map((key) => [key, null])),
    faultType,
    address,
    description,
    images: pictures.join(),
  };
  const { msg, data: made } = await DioHttp.post('community/repairOrder', { data, extra: { loading: true } });
  return { msg, request: CommunityMaintenanceRequestModel.fromJson(made) };
}
