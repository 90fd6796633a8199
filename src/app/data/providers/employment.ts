/*
 * Handles odd jobs ordered between neighbours, from both sides: placing an order, reading it and
 * moving it through its steps. Most steps go through `post`, which puts their values in the query,
 * while creating an order and the worker's rejection send a body. Details and the received list
 * are read into the same model, but the steps return the server's reply as it is.
 */
import { DioHttp, requireSignIn } from '@/app/core/utils/dio_http';
import { Failure } from '@/app/core/utils/failure';
import { getWholeList } from '@/app/core/utils/get_whole_list';
import { asMap, type Int64, type Json } from '@/app/core/utils/json_value';
import { EmploymentReceivedOrderModel } from '@/app/data/models/employment/received_order';
import { messageOr, withRows } from '@/app/data/models/response_model';

const loading = { extra: { loading: true } };
const post = (step: string, queryParameters: Json) =>
  DioHttp.post(`community/gigOrder/${step}`, { queryParameters, ...loading });

export async function getEmploymentOrderDetail(orderId: Int64): Promise<EmploymentReceivedOrderModel> {
  const { data, msg } = requireSignIn(await DioHttp.get(`community/gigOrder/${orderId}`));
  // Stops on any falsy `data`, so a null reply never becomes an empty order.
  if (!data) throw new Failure(messageOr(msg, '未获取到订单详情'));
  return EmploymentReceivedOrderModel.fromJson(asMap(data));
}

export interface GigBooking {
  gigPostId: Int64;
  unitCount: number;
  /** "2026-05-01 09:30:00" */
  serviceTime: string;
  serviceAddress: string;
  contactName: string;
  contactPhone: string;
  remark: string;
}

/** Orders an odd job from a neighbour. */
export function submitEmploymentOrder({ gigPostId, remark, ...booking }: GigBooking) {
  // A remark of only spaces drops the key altogether, since spreading an empty string adds
  // nothing.
  const data = { gigPostId: String(gigPostId), ...booking, ...(remark.trim() && { remark: remark.trim() }) };
  return DioHttp.post('community/gigOrder/create', { data, ...loading });
}

/** Times have the format "2026-05-01 00:00:00". */
export interface ReceivedFilter {
  keyword?: string;
  beginTime?: string;
  endTime?: string;
  beginServiceTime?: string;
  endServiceTime?: string;
}

/** The orders that neighbours placed with the resident, in one state. */
export async function getEmploymentReceivedOrderList(status: number, { keyword, ...times }: ReceivedFilter) {
  // `beginTime` becomes the key `params[beginTime]`; an empty time turns into undefined instead of
  // being sent as an empty text.
  const params = Object.entries(times).map(([name, time]) => [`params[${name}]`, time || undefined]);
  const queryParameters = { status, keyword: keyword?.trim() || undefined, ...Object.fromEntries(params) };
  return withRows(
    await getWholeList('community/gigOrder/received/list', queryParameters),
    EmploymentReceivedOrderModel,
  ).rows;
}

// Steps of the worker

export const acceptEmploymentReceivedOrder = (orderId: Int64) => post('accept', { orderId });
/**
 * Uses the same path as the employer's cancellation, but with a body, so it can't simply go
 * through `post`. A blank reason is left out.
 */
export const rejectEmploymentReceivedOrder = (orderId: Int64, reason: string) =>
  DioHttp.post('community/gigOrder/cancel', {
    data: { orderId, ...(reason.trim() && { reason: reason.trim() }) },
    ...loading,
  });
export const startEmploymentReceivedOrder = (orderId: Int64, startImage: string) =>
  post('startService', { orderId, startImage });
export const completeEmploymentReceivedOrder = (orderId: Int64, completeImage: string, remark: string) =>
  post('submitComplete', { orderId, completeImage, workerRemark: remark.trim() || undefined });

// Steps of the employer

export const confirmEmploymentOrderComplete = (orderId: Int64) => post('confirm', { orderId });
/**
 * Unlike in the worker's rejection, a blank reason is still passed, as an empty text.
 */
export const rejectEmploymentOrderComplete = (orderId: Int64, reason: string) =>
  post('reject', { orderId, reason: reason.trim() });
export const cancelEmploymentOrderByEmployer = (orderId: Int64, reason: string) =>
  post('cancel', { orderId, reason: reason.trim() });
