import { makeAutoObservable, observableRef } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { billLists } from '@/app/core/navigation/open_lists';
import { PagedList } from '@/app/core/utils/paged_list';
import type { PropertyPaymentItem, PropertyPaymentTime } from '@/app/data/models/property_payment';
import { getPropertyBillList } from '@/app/data/providers/property_payment';
import { squareTracker } from '@/app/modules/square/behavior/square_behavior_tracker';
import { askPropertyPaymentTime } from '../widgets/property_payment_time_filter_sheet';

/** The resident's unpaid and paid bills, which can be filtered by year and month. */
export class PropertyPaymentLists {
  /** 0 for unpaid bills, 1 for paid ones. */
  paymentTab = 0;
  time: PropertyPaymentTime = {};
  readonly lists = (['UNPAID', 'PAID'] as const).map(
    (tab) =>
      new PagedList((page, size) => getPropertyBillList(tab, page, size), {
        size: 20,
        end: 'total',
        idOf: ({ id }) => id,
      }),
  );

  constructor(entry: Entry) {
    // A payment may only be confirmed after its page was closed.
    billLists.follow(entry, () => this.refreshPropertyPayments());
    makeAutoObservable(this, { lists: false, time: observableRef }, { autoBind: true });
  }

  onPaymentTabTap(tab: number) {
    if (tab === this.paymentTab) return;
    squareTracker.trackAction('click', '切换缴费状态', { name: tab === 0 ? '待缴费' : '已缴费' });
    this.paymentTab = tab;
  }

  /** The server can't filter by time, so the loaded bills are filtered here. */
  visiblePropertyPayments(tab: number): PropertyPaymentItem[] {
    return (this.lists[tab]?.items ?? []).filter((bill) => bill.isOf(this.time));
  }

  get paymentFilterText(): string {
    const { year, month } = this.time;
    if (!year && !month) return '全部时间';
    return `${year ? `${year}年` : '全部'} ${month ? `${month}月` : '全部'}`;
  }

  async showPaymentTimeFilterSheet() {
    const time = await askPropertyPaymentTime(this.time);
    if (!time) return;
    this.time = time;
    const filterConditions = { year: time.year ?? null, month: time.month ?? null };
    squareTracker.trackAction('click', '筛选物业缴费', {}, { filterConditions });
    this.refreshPropertyPayments();
  }

  loadPropertyPayments() {
    for (const list of this.lists) list.open();
  }

  async refreshPropertyPayments() {
    await Promise.all(this.lists.map((list) => list.renew()));
  }
}
