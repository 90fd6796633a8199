import { isMap, type Json } from '@/app/core/utils/json_value';
import { readJson } from '@/app/core/utils/readers';
import { WechatPayRequest } from '@/app/data/models/wechat_pay_request';
import type { WechatPayRequest as WechatOrder } from '@/platform/wechat';

/** Where the server's areas put what WeChat and Alipay want to have. */
const wrappers = [
  'orderString',
  'orderInfo',
  'payInfo',
  'payData',
  'body',
  'paymentInfo',
  'paymentParams',
  'payParams',
  'data',
  'payload',
  'channelPayload',
];

/** Everything in a form, innermost first: forms lie in each other, some as JSON text, some as JSON text of that. */
function partsOf(form: unknown, depth = 0): (string | Json)[] {
  if (depth > 8) return [];
  const value = typeof form === 'string' ? (readJson(form) ?? form.trim()) : form;
  if (typeof value === 'string') return value === form ? [value] : partsOf(value, depth + 1);
  if (!isMap(value) || Object.keys(value).length === 0) return [];
  return [...wrappers.flatMap((key) => partsOf(value[key], depth + 1)), value];
}

/** The text that opens Alipay; empty when there is none. */
export function alipayOrderOf(form: unknown): string {
  const texts = partsOf(form).filter((part) => typeof part === 'string');
  const filled = texts.filter((text) => !['', 'null', 'true'].includes(text));
  return filled.find((text) => /(^|&)sign=/.test(text)) ?? filled[0] ?? '';
}

/** What opens WeChat, complete or not; undefined when there is nothing. */
export function wechatOrderOf(form: unknown): WechatOrder | undefined {
  const orders = partsOf(form).filter(isMap).map(WechatPayRequest.fromJson);
  return orders.find(({ prepayId }) => prepayId) ?? orders[0];
}
