import { nav } from '@/app/core/navigation/navigator';
import { Failure, noticeText, SignedOut, Unanswered } from '@/app/core/utils/failure';
import { encryptPayPassword, getIsSetPayPassword } from '@/app/data/providers/settings';
import { startAlipayPayment } from '@/app/data/services/alipay_payment_service';
import { type ReturnPages, WechatPaymentService } from '@/app/data/services/wechat_payment_service';
import { wait } from '@/platform/clock';
import { askPayPassword } from './pay_password';
import type { PayWay } from './pay_ways';
import { alipayOrderOf, wechatOrderOf } from './payment_form';

export interface Payment<T> {
  way: PayWay;
  /**
   * Has the server make the payment. The balance pays with it, and gets the password; for WeChat and Alipay it answers
   * what opens them, in whatever form the server gave it, or `true` when nothing is left to pay.
   */
  order: (password: string) => Promise<T>;
  /** How `order` wants the password. */
  password?: 'encrypted' | 'typed';
  /** The pages that a late reply from WeChat leads to. */
  returnPages?: ReturnPages;
  texts?: Partial<typeof usualTexts>;
}

export interface PayResult<T = unknown> {
  /**
   * `refused`: nothing was paid, and why is in the message. `pending`: WeChat or Alipay don't say yet. `unknown`: `order`
   * got no answer; it may have been made, and paid. After these two, show what the server knows, and don't invite to pay again.
   */
  outcome: 'paid' | 'cancelled' | 'refused' | 'pending' | 'unknown';
  /** For the resident; empty when there is nothing to say. */
  message: string;
  /** What `order` answered. */
  answer?: T;
}

const usualTexts = {
  cancelled: '已取消支付',
  failed: '支付失败，请前往订单页面重新支付',
  /** Nobody knows yet. */
  unsure: '支付结果确认中，请稍后查看订单',
};

/**
 * Every payment of the app. Run it inside a `once`, which lets nobody pay twice: it completes when the outcome is there,
 * password, dialog and the other app included. It says nothing itself; show the message.
 */
export async function pay<T>(payment: Payment<T>): Promise<PayResult<T>> {
  const { way, order, password: form = 'encrypted', returnPages } = payment;
  const texts = { ...usualTexts, ...payment.texts };
  let answer: T;
  try {
    let password = '';
    if (way === 'balance') {
      if (!(await hasPayPassword())) {
        nav.push('/settings/pay-password');
        return { outcome: 'cancelled', message: '' };
      }
      const typed = await askPayPassword();
      if (!typed) return { outcome: 'cancelled', message: texts.cancelled };
      password = form === 'typed' ? typed : await encryptPayPassword(typed);
    }
    answer = await order(password);
  } catch (error) {
    if (error instanceof Unanswered) return { outcome: 'unknown', message: texts.unsure };
    if (!(error instanceof Failure)) throw error;
    return { outcome: 'refused', message: noticeText(error) };
  }
  if (way === 'balance' || String(answer) === 'true') return { outcome: 'paid', message: '', answer };

  const { outcome, message } = await (way === 'wechat'
    ? openWechat(answer, returnPages)
    : startAlipayPayment(alipayOrderOf(answer)));
  // Alipay tells the server a moment later than the phone.
  if (outcome === 'paid' && way === 'alipay') await wait(2000);
  if (outcome === 'paid' || outcome === 'cancelled')
    return { outcome, message: outcome === 'paid' ? '' : texts.cancelled, answer };
  if (outcome === 'pending') return { outcome, message: texts.unsure, answer };
  return { outcome: 'refused', message: outcome === 'failed' ? texts.failed : message, answer };
}

async function hasPayPassword(): Promise<boolean> {
  try {
    return await getIsSetPayPassword();
  } catch (error) {
    throw error instanceof SignedOut ? error : new Failure('获取支付密码状态失败');
  }
}

async function openWechat(form: unknown, returnPages?: ReturnPages) {
  const request = wechatOrderOf(form);
  if (!request) return { outcome: 'notStarted', message: '获取微信支付参数失败' } as const;
  return WechatPaymentService.to.startPayment(request, returnPages);
}
