import { isMap, type Json } from '@/app/core/utils/json_value';
import { readJson } from '@/app/core/utils/readers';
import { WechatPayRequest } from '@/app/data/models/wechat_pay_request';
import type { WechatPayRequest as WechatOrder } from '@/platform/wechat';

/** The keys under which different areas of the server nest the data for WeChat and Alipay. */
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

/** All texts and maps in the server's data, innermost first. They are nested, some as JSON text within JSON text. */
function partsOf(form: unknown, depth = 0): (string | Json)[] {
  if (depth > 8) return [];
  const value = typeof form === 'string' ? (readJson(form) ?? form.trim()) : form;
  if (typeof value === 'string') return value === form ? [value] : partsOf(value, depth + 1);
  if (!isMap(value) || Object.keys(value).length === 0) return [];
  return [...wrappers.flatMap((key) => partsOf(value[key], depth + 1)), value];
}

/**
 * For payments that only WeChat or Alipay can make. Instead of the data to open them, the server may send `true`, which
 * `pay` would take for "paid".
 */
export const withoutTrue = (form: unknown) => (String(form) === 'true' ? undefined : form);

/** The order text that opens Alipay; empty when there is none. */
export function alipayOrderOf(form: unknown): string {
  const texts = partsOf(form).filter((part) => typeof part === 'string');
  const filled = texts.filter((text) => !['', 'null', 'true'].includes(text));
  return filled.find((text) => /(^|&)sign=/.test(text)) ?? filled[0] ?? '';
}

/** The request that opens WeChat, perhaps with empty fields; undefined when there is none. */
export function wechatOrderOf(form: unknown): WechatOrder | undefined {
  const orders = partsOf(form).filter(isMap).map(WechatPayRequest.fromJson);
  return orders.find(({ prepayId }) => prepayId) ?? orders[0];
}
