import { nav } from '@/app/core/navigation/navigator';
import type { Int64 } from '@/app/core/utils/json_value';
import { type MyOrderBusinessType, orderStands } from '@/app/data/models/order/my_order';
import { cancelMallOrder } from '@/app/data/providers/mall_order';
import { getMyOrderDetail } from '@/app/data/providers/my_order';
import { createMallAliPay, createMallWechatPay } from '@/app/data/providers/pay';
import type { MallPurchase } from './purchase';

type Ordering = ConstructorParameters<typeof MallPurchase>[0];

/** Whether an order of a shop or of a service at home still waits for its money. */
export const isUnpaid = (businessType: 'mall' | 'homeService') => async (id: Int64) =>
  (await getMyOrderDetail({ businessType, id }))?.orderStatus === orderStands[businessType].unpaid;

/** What all orders at shops have in common. */
export const shopOrdering = (order: Ordering['order']): Ordering => ({
  order,
  cancel: cancelMallOrder,
  isUnpaid: isUnpaid('mall'),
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
