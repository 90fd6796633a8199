import { makeAutoObservable, when } from 'mobx';
import { nav } from '@/app/core/navigation/navigator';
import { services } from '@/app/core/services';
import { encodeJson, isMap, type Json } from '@/app/core/utils/json_value';
import { readJson } from '@/app/core/utils/readers';
import { toast } from '@/app/core/widgets/toast';
import type { PaymentResult } from '@/app/data/models/payment_result';
import { PendingWechatPayment } from '@/app/data/models/pending_wechat_payment';
import { within } from '@/platform/clock';
import { preferences } from '@/platform/preferences';
import { type WechatPayRequest, type WechatReply, wechat } from '@/platform/wechat';
import { TokenService } from './token_service';
import { readyWechat } from './wechat_ready';

const pendingKey = 'pending_wechat_payment';

const notReady: Record<string, PaymentResult> = {
  notSupported: { outcome: 'notStarted', message: '当前版本暂不支持微信支付' },
  notConfigured: { outcome: 'notStarted', message: '微信支付配置缺失' },
  registrationFailed: { outcome: 'notStarted', message: '微信支付初始化失败' },
  notInstalled: { outcome: 'notInstalled', message: '请先安装微信' },
};

function resultOf(errCode: number): PaymentResult {
  if (errCode === 0) return { outcome: 'paid', message: '' };
  if (errCode === -2) return { outcome: 'cancelled', message: '' };
  return { outcome: 'failed', message: '支付失败，请前往订单页面重新支付' };
}

const notOpened: PaymentResult = { outcome: 'notStarted', message: '微信支付拉起失败' };
const unknown: PaymentResult = { outcome: 'pending', message: '微信支付结果确认中，请稍后查看订单' };

interface Waiting {
  prepayId: string;
  settle: (result: PaymentResult) => void;
}

/** The pages to return to; those left out are the pay page and its success page. */
export type ReturnPages = Partial<Omit<PendingWechatPayment, 'userId' | 'prepayId' | 'waitedFor'>>;

/**
 * Pays through WeChat, for every screen that does. While the resident is there the phone may end the app; a payment
 * with return pages still shows its outcome when WeChat's reply arrives later.
 */
export class WechatPaymentService {
  /** A payment was interrupted by the end of the app, and WeChat has been asked for its reply. */
  awaitingColdStartRecovery = false;
  /** An interrupted payment has opened its page. */
  coldStartRecovered = false;

  #wechat: typeof wechat;
  #waiting = new Set<Waiting>();
  #pending?: PendingWechatPayment;

  constructor(port = wechat) {
    this.#wechat = port;
    const stored = readJson(preferences.get(pendingKey) ?? '');
    if (isMap(stored)) this.#pending = PendingWechatPayment.fromJson(stored);
    port.onReply((reply) => {
      if (reply.type === 'pay') this.take(reply);
    });
    makeAutoObservable(this);
  }

  static get to() {
    return services.find(WechatPaymentService);
  }

  async init() {
    const pending = this.#pending?.userId === TokenService.userId ? this.#pending : undefined;
    // A reply may still come much later; only the first start waits for it.
    this.awaitingColdStartRecovery = pending?.waitedFor === false;
    if (this.awaitingColdStartRecovery) this.remember({ ...pending, waitedFor: true });
    await readyWechat(this.#wechat);
    if (pending) await this.#wechat.repeatReply().catch(() => undefined);
    return this;
  }

  /** Completes when WeChat has replied, at the latest after 90 seconds. */
  async startPayment(request: WechatPayRequest, returnPages?: ReturnPages): Promise<PaymentResult> {
    if (!Object.values(request).every(Boolean))
      return { outcome: 'notStarted', message: '微信支付参数不完整' };
    const ready = await readyWechat(this.#wechat);
    if (ready !== 'ready') return notReady[ready] as PaymentResult;

    const { prepayId } = request;
    if (returnPages) await this.remember({ ...returnPages, prepayId, userId: TokenService.userId });
    const waiting: Waiting = { prepayId, settle: () => {} };
    const reply = new Promise<PaymentResult>((resolve) => {
      waiting.settle = resolve;
    });
    this.#waiting.add(waiting);
    const opened = await this.#wechat.pay(request).catch(() => false);
    const result = opened ? await within(90_000, reply).catch(() => unknown) : notOpened;
    this.#waiting.delete(waiting);
    if (!opened) await this.forget(prepayId);
    return result;
  }

  /** Whether an interrupted payment has taken the app to its page; waits three seconds at most for WeChat's reply. */
  async waitForColdStartRecovery(): Promise<boolean> {
    await within(
      3000,
      when(() => !this.awaitingColdStartRecovery),
    ).catch(() => undefined);
    this.awaitingColdStartRecovery = false;
    return this.coldStartRecovered;
  }

  private take({ prepayId, errCode }: Extract<WechatReply, { type: 'pay' }>) {
    const result = resultOf(errCode);
    const waiting = [...this.#waiting].filter((payment) => payment.prepayId === prepayId);
    for (const payment of waiting) payment.settle(result);
    const pending = this.#pending?.prepayId === prepayId ? this.#pending : undefined;
    this.forget(prepayId);
    // A page that waits for another payment must not be taken from under it.
    if (pending && pending.userId === TokenService.userId && this.#waiting.size === 0)
      this.recover(pending, result);
  }

  private recover(pending: PendingWechatPayment, { outcome, message }: PaymentResult) {
    this.coldStartRecovered = true;
    this.awaitingColdStartRecovery = false;
    if (outcome === 'paid') {
      toast('支付成功');
      openOver(pending.restoreRoute, pending.successRoute, pending.successArguments);
    } else {
      toast(message || '已取消支付');
      openOver(pending.restoreRoute, pending.restoreRoute, pending.restoreArguments);
    }
  }

  private remember(pending: Json) {
    const text = encodeJson(pending);
    this.#pending = PendingWechatPayment.fromJson(readJson(text));
    return preferences.set(pendingKey, text);
  }

  private async forget(prepayId: string) {
    if (this.#pending?.prepayId !== prepayId) return;
    this.#pending = undefined;
    await preferences.remove(pendingKey);
  }
}

/** Takes the place of the pay page. Any other page stays underneath, with whatever the resident has typed there. */
function openOver(payPage: string, route: string, args: Json) {
  if (nav.current === '/auth-gate') nav.reset('/main/tab');
  if (nav.current === payPage) nav.replace(route, args);
  else nav.push(route, args);
}
