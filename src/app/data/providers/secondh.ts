import { DioHttp } from '@/app/core/utils/dio_http';
import { ensureDone } from '@/app/core/utils/ensure_done';
import { encodeJson, type Int64, type Json } from '@/app/core/utils/json_value';
import { SoldOrderModel } from '@/app/data/models/order/sold_order';
import { withRows } from '@/app/data/models/response_model';
import { TokenService } from '@/app/data/services/token_service';

const path = 'community/SecondHandOrder';
const loading = { extra: { loading: true } };

interface SoldFilter {
  /** All of them without one. */
  orderStatus?: number;
  keyword: string;
  /** "2026-05-01 00:00:00" */
  beginCreateTime?: string;
  endCreateTime?: string;
}

/** The used things that the resident sold, twenty on a page. */
export async function getSecondhSoldOrderList(pageNum: number, { keyword, ...filter }: SoldFilter) {
  const queryParameters = {
    ...{ pageNum, pageSize: 20, sellerId: TokenService.userId },
    ...filter,
    // The server searches everything by it.
    sellerRemark: keyword || undefined,
  };
  return withRows(await DioHttp.get(`${path}/list`, { queryParameters }), SoldOrderModel);
}

/** Moves an order on, for good. */
const change = ({ id: orderId, no, status }: SoldOrderModel, changed: Json) =>
  ensureDone(
    () => DioHttp.put(path, { data: { orderId, ...changed }, ...loading }),
    async () => {
      const { rows } = await getSecondhSoldOrderList(1, { keyword: no });
      return rows.some((one) => one.id === orderId && one.status !== status);
    },
  );

/** How it was handed over goes along as one text. */
export const updateSecondhOrderShipment = (order: SoldOrderModel, how: Json) =>
  change(order, { sellerRemark: encodeJson(how), orderStatus: 2 });
export const agreeSecondhRefund = (order: SoldOrderModel) => change(order, { orderStatus: 6 });
export const sendSecondhReceiveReminder = (orderId: Int64) =>
  DioHttp.post(`${path}/remindReceive`, { queryParameters: { orderId } });
