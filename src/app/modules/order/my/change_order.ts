import { ensureDone } from '@/app/core/utils/ensure_done';
import type { MyOrderModel } from '@/app/data/models/order/my_order';
import { getMyOrderDetail, getMyOrderList } from '@/app/data/providers/my_order';

/** The order as the server has it now. */
async function lookUp(order: MyOrderModel): Promise<MyOrderModel | undefined> {
  if (order.businessType !== 'secondHand') return getMyOrderDetail(order);
  const { rows } = await getMyOrderList('secondHand', -1, 1, 100);
  return rows.find(({ id }) => id === order.id);
}

/** Sends what moves an order on. */
export const changeOrder = (order: MyOrderModel, change: () => Promise<unknown>) =>
  ensureDone(change, async () => {
    const now = await lookUp(order);
    return now !== undefined && now.orderStatus !== order.orderStatus;
  });
