import type { Alipay } from './alipay';
import { payAtStandIn, shareAtStandIn } from './simulated_sheet';
import type { Wechat, WechatPayRequest, WechatReply, WechatShareMessage } from './wechat';

/** WeChat without a phone, for the development build and the tests. */
export class ScriptedWechat implements Wechat {
  installed = true;
  /** Whether WeChat opens when it is asked to pay or share. */
  opens = true;
  readonly payments: WechatPayRequest[] = [];
  readonly shares: WechatShareMessage[] = [];
  /** The reply that started the app. */
  launchReply?: WechatReply;
  #listeners = new Set<(reply: WechatReply) => void>();

  /** With `playing`, a sheet asks for the outcome of each call. With `manual`, tests call `reply` themselves. */
  constructor(private readonly mode: 'playing' | 'manual' = 'playing') {}

  /** As on Android. */
  register = async () => this.installed;
  isInstalled = async () => this.installed;

  async pay(request: WechatPayRequest) {
    this.payments.push(request);
    if (this.mode === 'playing') this.#play(request);
    return this.opens;
  }

  async share(message: WechatShareMessage) {
    this.shares.push(message);
    if (this.mode === 'playing')
      shareAtStandIn(message).then((end) =>
        this.reply({ type: 'share', errCode: { sent: 0, cancelled: -2 }[end] }),
      );
    return this.opens;
  }

  async repeatReply() {
    if (this.launchReply) this.reply(this.launchReply);
  }

  onReply(listener: (reply: WechatReply) => void) {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  }

  reply(reply: WechatReply) {
    for (const listener of this.#listeners) listener(reply);
  }

  async #play({ prepayId }: WechatPayRequest) {
    const outcome = await payAtStandIn('微信', prepayId);
    if (outcome === 'silent') return;
    this.reply({ type: 'pay', errCode: { paid: 0, cancelled: -2, failed: -1 }[outcome], prepayId });
  }
}

/** Alipay without a phone: a sheet asks for the outcome of each payment. */
export class ScriptedAlipay implements Alipay {
  isInstalled = async () => true;

  async pay(order: string) {
    const payment = new URLSearchParams(order).get('out_trade_no') ?? '';
    const outcome = await payAtStandIn('支付宝', payment);
    return { resultStatus: { paid: '9000', cancelled: '6001', failed: '4000', silent: '8000' }[outcome] };
  }

  authorize = async () => ({ resultStatus: '9000', result: 'success=true&auth_code=standin&user_id=2088' });
}
