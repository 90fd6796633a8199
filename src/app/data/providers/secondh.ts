import { fenOf } from '@/app/core/payment/money';
import { BehaviorReporter } from '@/app/core/utils/behavior_reporter';
import { bestEffort } from '@/app/core/utils/best_effort';
import { decimalText } from '@/app/core/utils/common';
import { DioHttp, requireSignIn } from '@/app/core/utils/dio_http';
import { ensureDone } from '@/app/core/utils/ensure_done';
import { Outdated } from '@/app/core/utils/failure';
import { encodeJson, type Int64, type Json } from '@/app/core/utils/json_value';
import { wholeList } from '@/app/core/utils/whole_list';
import { type AddressModel, addressJson } from '@/app/data/models/address_model';
import type { OrderBuyModel } from '@/app/data/models/order/buy';
import { orderStatuses } from '@/app/data/models/order/my_order';
import { SecondhSoldOrderModel } from '@/app/data/models/order/secondh_sold_order';
import { withRows } from '@/app/data/models/response_model';
import { TokenService } from '@/app/data/services/token_service';

const { secondHand: statuses } = orderStatuses;
const path = 'community/SecondHandOrder';
const loading = { extra: { loading: true } };

/** Orders a second-hand item. The response's `data` is the new order. */
export async function createSecondhOrder(thing: OrderBuyModel, address?: AddressModel) {
  const { id: itemId, userId: sellerId, originalPrice = 0, price, shipping } = thing;
  const expressPrice = shipping?.price ?? 0;
  // The server expects every key of its record.
  const open = [
    'createBy',
    'createTime',
    'updateBy',
    'updateTime',
    'remark',
    'orderId',
    'categoryId',
    'express',
    'orderStatus',
    'paymentMethod',
    'paymentTime',
    'buyerRemark',
    'sellerRemark',
    'isDeleted',
    'buyer',
    'seller',
  ];
  const data = {
    ...Object.fromEntries(open.map((key) => [key, null])),
    itemId,
    buyerId: TokenService.userId,
    sellerId,
    originalPrice,
    expressPrice: decimalText(expressPrice),
    finalPrice: (fenOf(price) + fenOf(expressPrice)) / 100,
    shippingAddress: encodeJson(address ? addressJson(address) : {}),
  };
  const reply = await DioHttp.post(path, { data, ...loading });
  BehaviorReporter.instance.reportCurrentAction('创建二手订单', 'order', { targetId: String(itemId) });
  return reply;
}

interface SoldFilter {
  /** If left out, orders of every status are returned. */
  orderStatus?: number;
  keyword: string;
  /** "2026-05-01 00:00:00" */
  beginCreateTime?: string;
  endCreateTime?: string;
}

export const soldPageSize = 20;

/** The orders for second-hand items that the resident sold. */
export async function getSecondhSoldOrderList(pageNum: number, { keyword, ...filter }: SoldFilter) {
  const queryParameters = {
    pageNum,
    pageSize: soldPageSize,
    sellerId: TokenService.userId,
    ...filter,
    // The server takes the search text under this name, and decides which fields it searches.
    sellerRemark: keyword || undefined,
  };
  return withRows(
    requireSignIn(await DioHttp.get(`${path}/list`, { queryParameters })),
    SecondhSoldOrderModel,
  );
}

async function isAt(orderStatus: number, orderId: Int64): Promise<boolean> {
  const fetch = (page: number) => getSecondhSoldOrderList(page, { orderStatus, keyword: '' });
  return (await wholeList(fetch, soldPageSize)).some(({ id }) => id === orderId);
}

/** Throws `Outdated` if the order's status has changed since it was loaded: by the buyer, or on another phone. */
export async function ensureUnchanged({ id, orderStatus }: SecondhSoldOrderModel) {
  if (!(await isAt(orderStatus, id))) throw new Outdated('订单状态已变更，请核对后再操作');
}

/** Changes the order's status. This can't be undone. */
async function change(order: SecondhSoldOrderModel, changed: Json & { orderStatus: number }) {
  await bestEffort(ensureUnchanged(order));
  await ensureDone(
    () => DioHttp.put(path, { data: { orderId: order.id, ...changed }, ...loading }),
    () => isAt(changed.orderStatus, order.id),
  );
}

/** Marks the order as shipped. `how` contains the shipping details, which are sent as one JSON text. */
export const updateSecondhOrderShipment = (order: SecondhSoldOrderModel, how: Json) =>
  change(order, { sellerRemark: encodeJson(how), orderStatus: statuses.shipped });
export const agreeSecondhRefund = (order: SecondhSoldOrderModel) =>
  change(order, { orderStatus: statuses.refunded });
export const sendSecondhReceiveReminder = (orderId: Int64) =>
  DioHttp.post(`${path}/remindReceive`, { queryParameters: { orderId } });
