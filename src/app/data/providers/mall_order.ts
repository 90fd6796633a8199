import { DioHttp } from '@/app/core/utils/dio_http';
import { asMap, asMaps, type Int64, type Json } from '@/app/core/utils/json_value';
import { LocalMallCouponModel, LoveBeanQuote } from '@/app/data/models/local_mall_coupon_model';
import { withData } from '@/app/data/models/response_model';

const loading = { extra: { loading: true } };

/** The resident's coupons for one shop. */
export async function getLocalMallMemberCoupons(tenantId: Int64) {
  const queryParameters = { tenantId, type: 1, limit: 100, page: 1 };
  return withData(
    await DioHttp.get('api/member/coupons/memberCouponsList', { queryParameters }),
    LocalMallCouponModel,
  ).rows;
}

async function quote(path: string, queryParameters: Json) {
  const { data, rows } = await DioHttp.get(path, { queryParameters });
  const answer = asMap(data ?? rows);
  return LoveBeanQuote.fromJson(answer.data ?? answer);
}

export const getHomeServiceLoveBeanQuote = (tenantId: Int64, yuan: string) =>
  quote('visit/app/love/openLoveBeanOrder', { tenant_id: tenantId, money: yuan });

export async function getShoppingLoveBeanQuote(productId: Int64, yuan: string) {
  const found = await quote('shopping/api/model/love/openLoveBeanOrder', { productId, money: yuan });
  // An order states how many points to use. With 0 points, the part that they were to pay would stay unpaid.
  return found.loveBean > 0 ? found : LoveBeanQuote.with(found, { money: 0 });
}

/** Books a service; with the balance it is paid at once. */
export async function payHomeServiceOrder(payload: Json): Promise<Json> {
  const { data, rows } = await DioHttp.post('visit/app/ser/order/buyProduct', { data: payload, ...loading });
  return asMaps(data ?? rows)[0] ?? {};
}

/** Pays an existing booking from the balance. */
export async function payHomeServiceByOrderId(orderId: Int64, password: string): Promise<Json> {
  const queryParameters = { orderId, password };
  const { data } = await DioHttp.post('visit/app/ser/order/orderNotPayYes', { queryParameters, ...loading });
  return asMap(data);
}

/** Rejects if the booked time has passed or the booking is already paid. */
export const checkHomeServiceOrderOutOfTime = (orderId: Int64) =>
  DioHttp.post('visit/app/ser/order/judgeServiceOrder', {
    queryParameters: { orderId },
    extra: { loading: true, onlyReads: true },
  });

const cancelWith = (path: string) => (orderId: Int64) =>
  DioHttp.post(path, { queryParameters: { orderId }, ...loading });
export const cancelHomeServiceOrder = cancelWith('visit/app/ser/order/orderNotPayNo');
export const cancelMallOrder = cancelWith('shopping/api/mall/order/orderNotPayNo');

const orderWith =
  (path: string) =>
  async (payload: Json): Promise<Json> => {
    const { data } = await DioHttp.post(path, { data: payload, ...loading });
    return asMap(data);
  };
export const payMallProductOrder = orderWith('shopping/api/mall/order/paymentOrder');
export const payLocalMallDiscountBuy = orderWith('shopping/api/mall/order/paymentDiscounts');
