import { makeAutoObservable } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { Loaded } from '@/app/core/utils/loaded';
import { onNewDay } from '@/app/core/utils/new_day';
import { PagedList } from '@/app/core/utils/paged_list';
import { toast } from '@/app/core/widgets/toast';
import {
  getWalletBalance,
  getWalletBalanceFlow,
  getWalletCardLedger,
  getWalletCards,
  getWalletIncomeRecords,
  getWalletTodayIncome,
} from '@/app/data/providers/wallet';
import { MinePageController } from '@/app/modules/main_tab/controllers/mine_page_controller';
import { Recharge } from './recharge';
import { Withdrawal } from './withdrawal';

const pages = { size: 20, end: 'shortPage' } as const;
const balanceFailed = '余额加载失败，请下拉重试';

/** The resident's money. All open pages of the wallet share one controller: that of the lowest page. */
export class WalletController {
  readonly balance = new Loaded(getWalletBalance);
  readonly todayIncome = new Loaded(getWalletTodayIncome);
  readonly detailItems = new PagedList(getWalletBalanceFlow, {
    ...pages,
    // With the time, as a payment and a withdrawal may have the same number.
    idOf: ({ id, createTime }) => id && `${id} ${createTime}`,
  });
  readonly incomeRecords = new PagedList(getWalletIncomeRecords, {
    ...pages,
    idOf: ({ incomeNo }) => incomeNo,
  });
  readonly cards = new Loaded(() => getWalletCards(this.cardStatusFilter));
  readonly cardLedger = new PagedList(getWalletCardLedger, {
    ...pages,
    describe: () => '明细加载失败，请重试',
  });
  /** Only cards with this status are shown; empty for all. */
  cardStatusFilter = 'ACTIVE';

  readonly recharge = new Recharge(() => this.refresh());
  readonly withdrawal = new Withdrawal(this);

  constructor(private readonly entry: Entry) {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  onInit() {
    this.loadWalletOverview();
    onNewDay(this.entry, this.todayIncome.reload);
  }

  /** The controller of the resident's own page, for their name and picture; undefined if that page isn't open. */
  get owner() {
    return this.entry.maybe(MinePageController);
  }

  /** Keeps the old values when it fails. */
  async loadWalletOverview() {
    await Promise.all([this.balance.refresh(), this.todayIncome.refresh()]);
    if (this.balance.error && this.entry.isOpen) toast(balanceFailed);
  }

  /** Keeps the old values when it fails. */
  async loadCardPackage() {
    const { balance, cards, cardLedger } = this;
    await Promise.all([balance.refresh(), cards.refresh(), cardLedger.isLoaded && cardLedger.renew()]);
    // The page itself says when the cards have failed.
    if (balance.error && !cards.error && this.entry.isOpen) toast(balanceFailed);
  }

  /** Reloads whatever has been shown so far, after money has moved. */
  async refresh() {
    const lists = [this.detailItems, this.cardLedger].filter((list) => list.isLoaded);
    await Promise.all([
      this.loadWalletOverview(),
      this.cards.value && this.cards.refresh(),
      ...lists.map((list) => list.refresh()),
    ]);
  }

  setCardStatusFilter(status: string) {
    if (status === this.cardStatusFilter) return;
    this.cardStatusFilter = status;
    this.cards.reload();
  }

  goIncomeDetails() {
    this.incomeRecords.refresh();
    nav.push('/wallet/income-details');
  }
}
