import type { Controller, Entry } from '@/app/core/navigation/entry';
import { followOrders } from '@/app/core/navigation/open_lists';
import { Countdown } from '@/app/core/utils/countdown';
import { Loaded } from '@/app/core/utils/loaded';
import type { MyOrderModel } from '@/app/data/models/order/my_order';
import { getMyOrderDetail } from '@/app/data/providers/my_order';
import { OrderActions, secondsToPay } from './order_actions';

/** One order from a shop, or of a service at home. */
export class MyOrderDetailController implements Controller {
  /** Holds the order from the list until its details have loaded. */
  readonly order: Loaded<MyOrderModel>;
  readonly actions: OrderActions;
  /** The time left to pay; only shown for home services. */
  readonly toPay = new Countdown();

  constructor(private readonly entry: Entry<'/order/my/detail'>) {
    const { order } = entry.args;
    this.order = new Loaded(async () => (await getMyOrderDetail(order)) ?? order);
    this.order.value = order;
    this.actions = new OrderActions((isGone) => (isGone ? entry.close() : this.order.refresh()));
  }

  onInit() {
    this.order.refresh();
    this.toPay.start(secondsToPay(this.entry.args.order));
    followOrders(this.entry, this.order.refresh);
  }

  onClose() {
    this.toPay.stop();
  }
}
