import { beforeEach, expect } from 'vitest';
import { nav } from '@/app/core/navigation/navigator';
import type { OrderRef } from '@/app/core/payment/payments';
import { services } from '@/app/core/services';
import { TokenService } from '@/app/data/services/token_service';
import { setHttpTransport, TransportFailure } from '@/platform/http_transport';
import type { ScriptedWechat } from '@/platform/scripted_payments';
import { openBlankPages } from './blank_pages.ts';
import { eventually } from './eventually.ts';
import { startWithWechat } from './wechat.ts';

/** What the server sends to open WeChat and Alipay. */
export const wechatForm = {
  appId: 'wx1',
  partnerId: '1',
  prepayId: 'p1',
  nonceStr: 'n',
  timestamp: 1,
  sign: 's',
};
export const alipayForm = 'app_id=1&biz_content={}&sign=x';
export const unsure = '支付结果确认中，请稍后查看订单';

export const mall = (id: number): OrderRef => ({ kind: 'mall', id });

/** The phone's WeChat in the running test, in files that call `withCashier`. */
export let wechat: ScriptedWechat;

/** Restarts the app: only what the phone has stored is left. */
export function restartWithWechat() {
  wechat = startWithWechat();
}

/** Whoever pays has a pay password, unless a test changes this. */
export const resident = { hasPayPassword: true };

/**
 * Opens a page to pay on, without a server. A test chooses how its order fails by the path: '/lost', '/offline',
 * '/gateway', or any other for a refusal.
 */
export function withCashier() {
  beforeEach(async () => {
    resident.hasPayPassword = true;
    services.put(TokenService, new TokenService());
    restartWithWechat();
    setHttpTransport(async ({ url }) => {
      if (url.endsWith('/isSetPayPassword'))
        return { status: 200, text: JSON.stringify({ code: 200, data: resident.hasPayPassword }) };
      if (url.endsWith('/lost')) throw new TransportFailure('connection', '网络连接失败', true);
      if (url.endsWith('/offline')) throw new TransportFailure('connection', '网络连接失败');
      if (url.endsWith('/gateway')) return { status: 504, text: '' };
      return { status: 200, text: JSON.stringify({ code: 500, msg: '余额不足' }) };
    });
    await openBlankPages('/test/cashier', '/settings/pay-password');
  });
}

/** Answers the next dialog: with the typed pay password, or with yes or no. Without an answer, it is cancelled. */
export async function answerDialog(answer?: unknown) {
  await eventually(() => expect(nav.top).not.toBe(nav.page));
  nav.pop(answer);
}
