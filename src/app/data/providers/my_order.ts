import { DioHttp, requireSignIn } from '@/app/core/utils/dio_http';
import { Failure } from '@/app/core/utils/failure';
import { getWholeList } from '@/app/core/utils/get_whole_list';
import { asMap, asMaps, type Int64, type Json } from '@/app/core/utils/json_value';
import { realRule } from '@/app/core/utils/readers';
import { wholeList } from '@/app/core/utils/whole_list';
import {
  type MyOrderBusinessType,
  type MyOrderModel,
  MyOrderRefundReason,
  orderReader,
} from '@/app/data/models/order/my_order';
import { withRows } from '@/app/data/models/response_model';
import { TokenService } from '@/app/data/services/token_service';
import { cancelHomeServiceOrder, cancelMallOrder } from './mall_order';

const loading = { extra: { loading: true } };
const post = (path: string, queryParameters: Json) => DioHttp.post(path, { queryParameters, ...loading });

const lists: Record<MyOrderBusinessType, string> = {
  mall: 'shopping/api/mall/order/getOrderList',
  homeService: 'visit/app/ser/order/getOrderList',
  employment: 'community/gigOrder/my/list',
  secondHand: 'community/SecondHandOrder/list',
};

/**
 * `flag` selects a status. 0 stands for all orders of `mall` and `homeService`, -1 for all of the others. The orders of
 * `employment` come in one page.
 */
export async function getMyOrderList(
  business: MyOrderBusinessType,
  flag: number,
  page: number,
  size: number,
) {
  const status = flag >= 0 ? flag : undefined;
  const queryParameters = {
    mall: { flag, limit: size, page },
    homeService: { flag, limit: size, page },
    employment: { status },
    secondHand: { pageNum: page, pageSize: size, buyerId: TokenService.userId, orderStatus: status },
  }[business];
  const path = lists[business];
  const reply =
    business === 'employment' ? getWholeList(path, queryParameters) : DioHttp.get(path, { queryParameters });
  return withRows(await reply, orderReader(business));
}

/** The resident's orders of every status, the latest first. */
export async function getLatestOrders(business: MyOrderBusinessType, page = 1, size = 50) {
  const all = business === 'mall' || business === 'homeService' ? 0 : -1;
  const { rows = [], total } = requireSignIn(await getMyOrderList(business, all, page, size));
  return { rows, total };
}

/** Finds one of the resident's orders, even if it is on a later page of the list. */
export async function findMyOrder(business: MyOrderBusinessType, orderId: Int64) {
  const size = business === 'employment' ? Number.POSITIVE_INFINITY : undefined;
  const isIt = ({ id }: MyOrderModel) => id === orderId;
  return (await wholeList((...page) => getLatestOrders(business, ...page), size, isIt)).find(isIt);
}

export async function getMyOrderDetail({
  businessType,
  id: orderId,
}: Pick<MyOrderModel, 'businessType' | 'id'>) {
  const path = businessType === 'mall' ? 'shopping/api/mall' : 'visit/app/ser';
  // No loading veil: meanwhile, the page shows the order as the list had it.
  const { data } = await DioHttp.post(`${path}/order/getOrderById`, {
    queryParameters: { orderId },
    extra: { onlyReads: true },
  });
  return data ? orderReader(businessType).fromJson(asMap(data)) : undefined;
}

/** The order with the codes that the resident shows at the shop. They may not have been created yet. */
export async function getMallOrderCode(orderId: Int64, extra = loading.extra) {
  const path = 'shopping/api/mall/order/getCodeByOrderId';
  const { data } = await DioHttp.get(path, { queryParameters: { orderId }, extra });
  return data ? orderReader('mall').fromJson(asMap(data)) : undefined;
}

export const cancelMyOrder = ({ businessType, id }: MyOrderModel) =>
  businessType === 'mall' ? cancelMallOrder(id) : cancelHomeServiceOrder(id);

export const deleteMyOrder = ({ businessType, id: orderId }: MyOrderModel) =>
  businessType === 'mall'
    ? DioHttp.get('shopping/api/mall/order/deleteOrder', {
        queryParameters: { orderId },
        extra: { loading: true, changesData: true },
      })
    : DioHttp.delete(`visit/order/${orderId}`, loading);

export const confirmHomeServiceOrder = ({ id: orderId, tenantId }: MyOrderModel) =>
  post('visit/app/ser/order/confirmOrderUse', { orderId, tenantId });

export async function getMallRefundReasonList() {
  const { data, rows } = await DioHttp.get('shopping/api/order/refund/getList');
  return asMaps(data ?? rows)
    .map(MyOrderRefundReason.fromJson)
    .filter(({ id, name }) => id && name);
}

/** In yuan. */
export async function getHomeServiceRefundMoney(orderId: Int64): Promise<number> {
  const { data } = await DioHttp.get('visit/app/ser/order/getRefundMoney', { queryParameters: { orderId } });
  const yuan = realRule<undefined>({ fallback: undefined })('refundMoney')(asMap(data));
  if (yuan === undefined) throw new Failure('获取退款金额失败');
  return yuan;
}

export const addHomeServiceRefund = (data: Json) =>
  DioHttp.post('visit/serRefund/addRefund', { data, ...loading });
export const cancelHomeServiceRefund = ({ id: orderId }: MyOrderModel) =>
  post('visit/serRefund/cancelRefundForUser', { orderId });
export const applyMallRefund = (orderId: Int64, reasonId: string) =>
  post('shopping/api/mall/order/confirmApplyRefund', { orderId, ids: reasonId });
export const applySecondHandRefund = (orderId: Int64, reason: string, refundAmount: number) =>
  DioHttp.post('community/a3/secondHandReturn/apply', {
    data: { orderId, reason, refundAmount },
    ...loading,
  });

export const confirmSecondHandOrderReceiveRequest = ({ id: orderId }: Pick<MyOrderModel, 'id'>) =>
  post('community/SecondHandOrder/confirm', { orderId });
export const cancelSecondHandOrderRequest = ({ id: orderId }: Pick<MyOrderModel, 'id'>) =>
  post('community/SecondHandOrder/cancel', { orderId });

export const addMallOrderComment = (data: Json) =>
  DioHttp.post('shopping/api/order/comments/addComments', { data, ...loading });
export const addHomeServiceComment = (data: Json) =>
  DioHttp.post('visit/api/ser/productComments/addCommentForUser', { data, ...loading });
