import { Unanswered } from '@/app/core/utils/failure';
import type { MyOrderModel } from '@/app/data/models/order/my_order';
import { getMyOrderDetail, getMyOrderList } from '@/app/data/providers/my_order';

/** The order as the server has it now. */
async function lookUp(order: MyOrderModel): Promise<MyOrderModel | undefined> {
  if (order.business !== 'secondHand') return getMyOrderDetail(order);
  const { rows } = await getMyOrderList('secondHand', -1, 1, 100);
  return rows.find(({ id }) => id === order.id);
}

/** Sends what moves an order on. When no answer came, the order itself tells whether that was done. */
export async function changeOrder(order: MyOrderModel, change: () => Promise<unknown>) {
  try {
    await change();
  } catch (error) {
    if (!(error instanceof Unanswered)) throw error;
    const now = await lookUp(order).catch(() => undefined);
    if (!now || now.status === order.status) throw error;
  }
}
