import { makeAutoObservable } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { fenOf } from '@/app/core/payment/money';
import { pay } from '@/app/core/payment/pay';
import type { PayWay } from '@/app/core/payment/pay_ways';
import { Purchase } from '@/app/core/payment/purchase';
import { Failure, noticeText, Unanswered } from '@/app/core/utils/failure';
import { asMap } from '@/app/core/utils/json_value';
import { once } from '@/app/core/utils/once';
import { askConfirm } from '@/app/core/widgets/confirm_dialog';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { msgSnackbar } from '@/app/core/widgets/msg_snackbar';
import { toast } from '@/app/core/widgets/toast';
import { SocialAssistModel } from '@/app/data/models/social_assist';
import {
  type Gift,
  getGiftPayment,
  getSocialAssistRecords,
  submitSocialAssistDonate,
} from '@/app/data/providers/community_life';
import { mayLeaveMessage } from '../../may_leave_message';
import { openProjects } from '../../open_lists';

export const usualGifts = ['10', '30', '50', '100', '200', '500'];

const unsure = '支付结果确认中，请稍后在捐款记录中查看';
const texts = {
  cancelled: '支付已取消',
  refused: '支付失败',
  pending: unsure,
  unknown: unsure,
};

/** A gift that may have been paid without anybody hearing of it. */
interface Unsure {
  money: string;
  isPaid: () => Promise<boolean>;
}

/** "12.34" of whatever was typed. */
function moneyText(typed: string): string {
  const [whole = '', ...decimals] = typed.replace(/[^\d.]/g, '').split('.');
  return decimals.length > 0 ? `${whole}.${decimals.join('').slice(0, 2)}` : whole;
}

/** The answers so far, for a form that is opened again after WeChat. */
interface Answers {
  amount: string;
  message: string;
  way: PayWay;
}

export class SocialAssistHelpController {
  readonly item: SocialAssistModel;
  readonly other = new TextController();
  readonly message = new TextController();
  amount = '';
  payType: PayWay = 'balance';
  /** One gift for one try after the other. What stays unpaid costs nobody anything. */
  private readonly purchase = new Purchase<string>(async () => {});
  private unsure?: Unsure = undefined;

  constructor(private readonly entry: Entry<'/social/assist/help'>) {
    this.item = SocialAssistModel.fromJson(entry.args);
    this.fill(asMap(asMap(entry.args).answers));
    entry.onBack = () => {
      if (!this.submit.isRunning) return mayLeaveMessage(this.message);
      toast(unsure);
      return true;
    };
    makeAutoObservable<this, 'unsure'>(this, { item: false, unsure: false }, { autoBind: true });
  }

  private fill({ amount = '', message = '', way = 'balance' }: Partial<Answers>) {
    this.amount = amount;
    this.other.text = usualGifts.includes(amount) ? '' : amount;
    this.message.text = message;
    this.payType = way;
  }

  chooseFixedAmount(amount: string) {
    this.amount = amount;
    this.other.clear();
  }

  updateCustomAmount(text: string) {
    this.other.text = moneyText(text);
    this.amount = this.other.text;
  }

  choosePayType(way: PayWay) {
    this.payType = way;
  }

  submit = once(async () => {
    const { amount: money, payType } = this;
    if (!money) return toast('请选择捐款金额');
    if (!(fenOf(money) > 0)) return toast('请输入大于0的金额');
    const { unsure: before } = this;
    if (before && (await before.isPaid()))
      return this.thank(`您之前捐的${before.money}元已经到账，感谢您的爱心帮助`);
    this.forget();

    const gift = { projectId: this.item.id, money, message: this.message.text.trim() };
    const order = (password: string) =>
      payType === 'balance' ? this.give(gift, password) : this.open(gift, payType);
    const answers: Answers = { amount: money, message: this.message.text, way: payType };
    const returnPages = {
      restoreRoute: '/social/assist/help',
      restoreArguments: { ...this.item, answers },
      successRoute: '/social/assist/record',
      successArguments: { tab: 1 },
    };
    const { outcome, message } = await pay({ way: payType, password: 'typed', order, returnPages, texts });
    if (outcome === 'paid') return this.thank();
    if (outcome !== 'pending' && outcome !== 'unknown') this.forget();
    else if (await this.unsure?.isPaid().catch(() => false)) return this.thank();
    toast(message);
  }, msgSnackbar);

  /** The balance gives and pays in one: what was there before tells a gift whose answer got lost from the others. */
  private async give(gift: Gift, password: string) {
    const before = new Set((await getSocialAssistRecords('donated', 1, 10)).rows.map(({ id }) => id));
    this.watch(
      gift,
      ({ id, detailId, money }) =>
        !before.has(id) && detailId === this.item.detailId && fenOf(money) === fenOf(gift.money),
    );
    return submitSocialAssistDonate(gift, 'balance', password);
  }

  private async open(gift: Gift, way: 'wechat' | 'alipay') {
    try {
      const id = await this.purchase.orderFor({ ...gift, way }, () => submitSocialAssistDonate(gift, way));
      if (!id) throw new Failure('获取支付订单失败');
      const payment = await getGiftPayment(way, gift.money, id);
      this.watch(gift, (one) => one.id === id);
      return payment;
    } catch (error) {
      // Nothing has been paid before the other app is open.
      throw error instanceof Unanswered ? new Failure(noticeText(error)) : error;
    }
  }

  private watch({ money }: Gift, isIt: (gift: SocialAssistModel) => boolean) {
    this.unsure = {
      money,
      isPaid: async () => (await getSocialAssistRecords('donated', 1, 10)).rows.some(isIt),
    };
  }

  private forget() {
    this.unsure = undefined;
  }

  private async thank(message = '感谢您的爱心帮助') {
    this.forget();
    this.purchase.close();
    openProjects.refreshActiveLists();
    // Whoever has left meanwhile stays where they are.
    if (!this.entry.isOpen) return toast(message);
    const toRecords = await askConfirm({
      title: '帮助成功',
      message,
      cancelText: '返回详情',
      confirmText: '捐款记录',
    });
    if (toRecords) nav.replace('/social/assist/record', { tab: 1 });
    else if (this.entry.below?.name === '/social/assist/detail') this.entry.close();
    else nav.replace('/social/assist/detail', { id: this.item.detailId });
  }
}
