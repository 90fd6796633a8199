import { makeAutoObservable } from 'mobx';
import { fenOf } from '@/app/core/payment/money';
import { Unanswered } from '@/app/core/utils/failure';
import { Loaded } from '@/app/core/utils/loaded';
import { once } from '@/app/core/utils/once';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { toast } from '@/app/core/widgets/toast';
import type { WalletBindAccountModel } from '@/app/data/models/wallet_models';
import { payAppNames } from '@/app/data/providers/pay';
import {
  appTypes,
  createWalletWithdraw,
  getWalletBindAccounts,
  type WalletPaymentMethod,
} from '@/app/data/providers/wallet';
import type { WalletController } from './wallet_controller';

/** "林小满" becomes "林**". */
const masked = (name: string) => (name.length < 2 ? name : name[0] + '*'.repeat(name.length - 1));

export class Withdrawal {
  /** In yuan, as typed. */
  readonly amount = new TextController();
  readonly bindAccounts = new Loaded(() => getWalletBindAccounts());
  private chosen?: WalletPaymentMethod = undefined;

  constructor(private readonly wallet: Pick<WalletController, 'balance' | 'refresh'>) {
    makeAutoObservable<this, 'wallet'>(this, { wallet: false }, { autoBind: true });
  }

  bindAccountFor(way: WalletPaymentMethod): WalletBindAccountModel | undefined {
    return this.bindAccounts.value?.findLast((one) => one.isBound && one.appType === appTypes[way]);
  }

  /** The chosen method, as long as its account is bound. */
  get withdrawMethod(): WalletPaymentMethod | undefined {
    return this.chosen && this.bindAccountFor(this.chosen) ? this.chosen : undefined;
  }

  selectWithdrawMethod(way: WalletPaymentMethod) {
    if (this.bindAccountFor(way)) this.chosen = way;
  }

  bindSubtitleFor(way: WalletPaymentMethod) {
    const account = this.bindAccountFor(way);
    if (account) return `已绑定 ${masked(account.realName)}`.trim();
    return `请绑定已实名的${payAppNames[way]}账户`;
  }

  bindPayment(way: WalletPaymentMethod) {
    toast(`${payAppNames[way]}绑定功能开发中`);
  }

  withdrawAll = once(async () => {
    const { amount, wallet } = this;
    const known = wallet.balance.value?.availableBalanceYuan ?? amount.text;
    amount.text = known;
    // A part may have been spent since the page was opened.
    await wallet.balance.refresh();
    const { availableBalanceYuan } = await wallet.balance.getOrLoad();
    // Otherwise the resident has typed another amount meanwhile.
    if (amount.text === known) amount.text = availableBalanceYuan;
  });

  submitWithdraw = once(async () => {
    const fen = fenOf(this.amount.text);
    const { value, isLoading } = this.wallet.balance;
    // While a new balance is loading, leave the check to the server.
    const balance = isLoading ? undefined : value?.availableBalanceYuan;
    if (fen <= 0) return toast('请输入提现金额');
    if (fen < 100) return toast('提现金额最低1元');
    if (balance !== undefined && fen > fenOf(balance)) return toast('提现金额不能大于余额');
    if (!this.chosen) return toast('请选择提现方式');
    if (!this.withdrawMethod) return toast('请先绑定提现账户');
    try {
      const state = await createWalletWithdraw(fen, this.withdrawMethod);
      toast(state ? `提现申请已提交，${state}` : '提现申请已提交');
    } catch (error) {
      if (!(error instanceof Unanswered)) {
        // The balance may have changed since it was loaded.
        await this.wallet.balance.refresh();
        throw error;
      }
      toast('提现结果确认中，请稍后查看余额');
    }
    // Otherwise the resident might withdraw the same amount twice.
    this.amount.clear();
    await this.wallet.refresh();
  });
}
