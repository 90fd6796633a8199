import { ensureDone } from '@/app/core/utils/ensure_done';
import type { MyOrderModel } from '@/app/data/models/order/my_order';
import { getMyOrderDetail, getMyOrderList } from '@/app/data/providers/my_order';

/** The order as the server has it now. Those between neighbours are only found in their list. */
export async function lookUp(order: MyOrderModel): Promise<MyOrderModel | undefined> {
  const { businessType, id } = order;
  if (businessType === 'mall' || businessType === 'homeService') return getMyOrderDetail(order);
  return (await getMyOrderList(businessType, -1, 1, 100)).rows.find((one) => one.id === id);
}

/** Sends what moves an order on. */
export const changeOrder = (order: MyOrderModel, change: () => Promise<unknown>) =>
  ensureDone(change, async () => {
    const now = await lookUp(order);
    return now !== undefined && now.orderStatus !== order.orderStatus;
  });

/** Sends what takes an order off the list. */
export const removeOrder: typeof changeOrder = (order, change) =>
  ensureDone(change, async () => {
    const { rows } = await getMyOrderList(order.businessType, 0, 1, 100);
    // Where there are more, it may only stand further down.
    return rows.length < 100 && rows.every(({ id }) => id !== order.id);
  });
