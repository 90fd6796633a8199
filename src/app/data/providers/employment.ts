import { DioHttp } from '@/app/core/utils/dio_http';
import type { Int64, Json } from '@/app/core/utils/json_value';

const post = (step: string, queryParameters: Json) =>
  DioHttp.post(`community/gigOrder/${step}`, { queryParameters, extra: { loading: true } });

// The employer's steps
export const confirmEmploymentOrderComplete = (orderId: Int64) => post('confirm', { orderId });
export const rejectEmploymentOrderComplete = (orderId: Int64, reason: string) =>
  post('reject', { orderId, reason: reason.trim() });
export const cancelEmploymentOrderByEmployer = (orderId: Int64, reason: string) =>
  post('cancel', { orderId, reason: reason.trim() });
