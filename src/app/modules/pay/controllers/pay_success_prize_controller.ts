import type { Entry } from '@/app/core/navigation/entry';
import { openMainTab, squareTab } from '@/app/core/navigation/main_tabs';
import { nav } from '@/app/core/navigation/navigator';
import { asMap } from '@/app/core/utils/json_value';
import { textRule } from '@/app/core/utils/readers';

const text = textRule({ trim: true });

function amountText(amount: string) {
  const yuan = Number(amount || Number.NaN);
  if (Number.isNaN(yuan)) return amount;
  return Number.isInteger(yuan) ? String(yuan) : yuan.toFixed(2);
}

export class PaySuccessPrizeController {
  readonly amountText: string;
  /** The lines to show. Those without a value are left out. */
  readonly facts: [label: string, value: string][];
  readonly #orderType: string;
  readonly #source: string;
  #isFinished = false;

  constructor(entry: Entry<'/pay/success/prize'>) {
    const paid = asMap(entry.args);
    this.amountText = amountText(text('amount', 'price')(paid));
    this.facts = [
      ['商品名称', text('productName', 'subject')(paid)],
      ['订单编号', text('orderNo', 'payOrderNo')(paid)],
      ['支付方式', text('payMethod')(paid)],
    ];
    this.facts = this.facts.filter(([, value]) => value);
    this.#orderType = text('orderType')(paid);
    this.#source = text('paymentSource')(paid);
    entry.onBack = () => {
      this.finish();
      return false;
    };
  }

  /** Returns to the page that `paymentSource` stands for, otherwise to where such orders are placed. */
  finish = () =>
    this.#leave(() => {
      const sources: Record<string, string> = {
        receivedSecondHandOrders: '/order/my',
        squareSecondHandDetail: '/square/secondh/detail',
      };
      const source = sources[this.#source];
      if (source) return nav.popUntil(source, { orFirst: true });
      openMainTab(squareTab);
      const homes: Record<string, string> = { employment: '/employment/home', secondh: '/secondh/home' };
      const home = homes[this.#orderType];
      if (home) nav.push(home);
    });

  goHome = () => this.#leave(() => openMainTab(squareTab));

  #leave(go: () => unknown) {
    if (this.#isFinished) return;
    this.#isFinished = true;
    go();
  }
}
