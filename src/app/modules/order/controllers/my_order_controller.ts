import { makeAutoObservable, observableRef } from 'mobx';
import type { Controller, Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { onReturn } from '@/app/core/navigation/on_return';
import { asMap, JsonValue } from '@/app/core/utils/json_value';
import { PagedList } from '@/app/core/utils/paged_list';
import { askOption } from '@/app/core/widgets/option_sheet';
import { businesses, type MyOrderModel, type OrderBusiness } from '@/app/data/models/order/my_order';
import { getMyOrderList } from '@/app/data/providers/my_order';
import { OrderActions } from './order_actions';

/** The words over the lists, and the server's number for each. */
const shopTabs: [string, number][] = [
  ['全部', 0],
  ['待付款', 1],
  ['待使用', 2],
  ['待评价', 3],
  ['退款', 8],
];
const tabs: Record<OrderBusiness, [string, number][]> = {
  mall: shopTabs,
  homeService: shopTabs,
  employment: [
    ['全部', -1],
    ['待支付', 0],
    ['待接单', 1],
    ['进行中', 2],
    ['待确认', 3],
    ['已完成', 4],
  ],
  secondHand: [
    ['全部', -1],
    ['待付款', 0],
    ['待发货', 1],
    ['待收货', 2],
    ['退款中', 5],
  ],
};

/** What the resident has bought, one business at a time. */
export class MyOrderController implements Controller {
  business: OrderBusiness = 'mall';
  tab = 0;
  lists: PagedList<MyOrderModel>[] = this.makeLists();
  readonly actions = new OrderActions(() => this.refresh());
  private stop = () => {};

  constructor(private readonly entry: Entry<'/order/my'>) {
    const { orderType } = asMap(entry.args);
    const tab = Number(JsonValue.intValue(orderType));
    if (tab in shopTabs) this.tab = tab;
    makeAutoObservable<this, 'entry' | 'makeLists' | 'stop'>(
      this,
      { entry: false, actions: false, makeLists: false, stop: false, lists: observableRef },
      { autoBind: true },
    );
  }

  // Orders are paid, commented on and refunded on pages of their own.
  onInit() {
    this.stop = onReturn(this.entry, this.refresh);
  }

  onClose() {
    this.stop();
  }

  /** Each word keeps its list: a late answer can't end up under another. */
  private makeLists() {
    const { business } = this;
    const size = business === 'secondHand' ? 20 : 10;
    return tabs[business].map(
      ([, flag]) =>
        new PagedList(
          async (page, size) => {
            const { rows, total } = await getMyOrderList(business, flag, page, size);
            // Odd jobs come all at once.
            return business === 'employment' ? { rows, total: rows.length } : { rows, total };
          },
          { size, end: business === 'employment' ? 'total' : 'shortPage' },
        ),
    );
  }

  get tabs(): string[] {
    return tabs[this.business].map(([word]) => word);
  }

  selectTab(tab: number) {
    this.tab = tab;
    // What it had stays in view until the newest is there.
    if (this.lists[tab]?.isLoaded) this.refresh();
  }

  async chooseBusiness() {
    const names = Object.entries(businesses) as [OrderBusiness, string][];
    const options = names.map(([value, label]) => ({ value, label }));
    const chosen = await askOption({ title: '选择订单类型', options, chosen: this.business });
    if (chosen && chosen !== this.business) this.selectBusiness(chosen);
  }

  private selectBusiness(business: OrderBusiness) {
    this.business = business;
    this.tab = 0;
    this.lists = this.makeLists();
  }

  async refresh() {
    await this.lists[this.tab]?.refresh();
  }

  open(order: MyOrderModel) {
    if (order.business === 'secondHand') return;
    if (order.business === 'employment')
      nav.push('/mine/sold-orders/employment-detail', { orderId: order.id, viewMode: 'employer' });
    else nav.push('/order/my/detail', { order });
  }
}
