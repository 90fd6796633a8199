import { DioHttp } from '@/app/core/utils/dio_http';
import { RepairRequest } from '@/app/data/models/repair_request';
import { withRows } from '@/app/data/models/response_model';

/** The resident's own, of one status: 0 is waiting, 1 is done. */
export async function getRepairRequests(status: 0 | 1, pageNum: number, pageSize: number) {
  const queryParameters = { pageNum, pageSize, status };
  return withRows(await DioHttp.get('community/repairOrder/list', { queryParameters }), RepairRequest);
}

/** What the server fills in itself; it expects every key of its record. */
const open = [
  ...['communityId', 'communityName', 'createBy', 'createTime', 'feedbackDescription', 'feedbackImages'],
  ...['feedbackTime', 'id', 'orderNo', 'paramsKeyKey', 'phone', 'remark', 'status', 'updateBy', 'updateTime'],
  'userId',
];

export async function publishRepairRequest({
  faultType,
  address,
  description,
  pictures,
}: Pick<RepairRequest, 'faultType' | 'address' | 'description' | 'pictures'>) {
  const data = {
    ...Object.fromEntries(open.map((key) => [key, null])),
    faultType,
    address,
    description,
    images: pictures.join(),
  };
  const { msg, data: made } = await DioHttp.post('community/repairOrder', { data });
  return { msg, request: RepairRequest.fromJson(made) };
}
