import { nav } from '@/app/core/navigation/navigator';
import type { MyOrderBusinessType } from '@/app/data/models/order/my_order';
import { cancelMallOrder } from '@/app/data/providers/mall_order';
import { getLatestOrders } from '@/app/data/providers/my_order';
import { createMallAliPay, createMallWechatPay } from '@/app/data/providers/pay';
import type { Ordering } from './mall_purchase';

/** What all orders at shops have in common. */
export const shopOrdering = (order: Ordering['order']): Ordering => ({
  kind: 'mall',
  order,
  cancel: cancelMallOrder,
  placed: async () => (await getLatestOrders('mall')).rows,
  openers: { wechat: createMallWechatPay, alipay: createMallAliPay },
});

/** Nobody knows whether it was paid: here it would be paid again, and the orders will tell. */
export function leaveUnsure(
  entry: { isOpen: boolean; close: () => void },
  business: MyOrderBusinessType = 'mall',
) {
  if (!entry.isOpen) return;
  entry.close();
  nav.push('/order/my', { business });
}
