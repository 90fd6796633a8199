import { nav } from '@/app/core/navigation/navigator';
import type { MyOrderBusinessType } from '@/app/data/models/order/my_order';
import { cancelMallOrder } from '@/app/data/providers/mall_order';
import { getLatestOrders } from '@/app/data/providers/my_order';
import { payOpeners } from '@/app/data/providers/pay';
import type { OrderCalls } from './mall_purchase';

/** The server calls for orders from shops. Only `order` differs between them. */
export const shopOrdering = (order: OrderCalls['order']): OrderCalls => ({
  kind: 'mall',
  order,
  cancel: cancelMallOrder,
  placed: async () => (await getLatestOrders('mall')).rows,
  openers: payOpeners.mall,
});

/** Leaves for the list of orders, which will show whether it was paid. Here, the resident might pay it twice. */
export function leaveToOrders(
  entry: { isOpen: boolean; close: () => void },
  business: MyOrderBusinessType = 'mall',
) {
  if (!entry.isOpen) return;
  entry.close();
  nav.push('/order/my', { business });
}
