import { expect, test } from 'vitest';
import { fenOf, readYuan } from '@/app/core/payment/money';
import { alipayOrderOf, wechatOrderOf } from '@/app/core/payment/payment_form';
import { alipayForm } from '../cashier.ts';

test.each([
  ['¥1,280.00', 1280, 128_000],
  ['12.5元起', 12.5, 1250],
  ['.5', 0.5, 50],
  [19.9, 19.9, 1990],
  ['3,5', 3, 300],
  ['面议', 0, 0],
  [undefined, 0, 0],
])('%s is %d yuan', (price, yuan, fen) => {
  expect([readYuan(price), fenOf(price)]).toEqual([yuan, fen]);
});

test.each([
  ['in a plain text', ` ${alipayForm} `],
  ['in JSON text within JSON text', JSON.stringify(JSON.stringify(alipayForm))],
  [
    'beside other texts',
    { orderString: ' ', payInfo: 'null', body: '物业费', payload: { orderInfo: alipayForm } },
  ],
  ['in JSON text within a map', { channelPayload: JSON.stringify({ payInfo: alipayForm }) }],
])('finds the order for Alipay %s', (_, form) => expect(alipayOrderOf(form)).toBe(alipayForm));

test('finds the order for WeChat, also in a nested map', () => {
  const inner = { appid: 'wx1', prepayid: 'p1' };
  expect(wechatOrderOf({ orderNo: 7, channelPayload: JSON.stringify(inner) })?.prepayId).toBe('p1');
  expect(wechatOrderOf(inner)?.appId).toBe('wx1');
  expect([{}, '', null, 'true'].map(wechatOrderOf)).toEqual([undefined, undefined, undefined, undefined]);
});
