import { ensureDone } from '@/app/core/utils/ensure_done';
import { wholeList } from '@/app/core/utils/whole_list';
import type { MyOrderModel } from '@/app/data/models/order/my_order';
import { getEmploymentOrderDetail } from '@/app/data/providers/employment';
import { getMyOrderDetail, getMyOrderList } from '@/app/data/providers/my_order';

/** The order as the server has it now. That of a used thing is only found in its list. */
export async function lookUp(order: MyOrderModel): Promise<MyOrderModel | undefined> {
  const { businessType, id } = order;
  if (businessType === 'employment') return (await getEmploymentOrderDetail(id)).order;
  if (businessType !== 'secondHand') return getMyOrderDetail(order);
  const all = await wholeList((page, size) => getMyOrderList(businessType, -1, page, size));
  return all.find((one) => one.id === id);
}

/**
 * Sends what moves an order on. Without an answer, only the states that this change alone leads to prove it: the shop or
 * the neighbour may have moved the order on meanwhile.
 */
export const changeOrder = (order: MyOrderModel, change: () => Promise<unknown>, ...proof: number[]) =>
  ensureDone(change, async () => proof.includes((await lookUp(order))?.orderStatus ?? Number.NaN));

/** Sends what takes an order of a shop or of a service off the list. */
export const removeOrder = ({ businessType, id }: MyOrderModel, change: () => Promise<unknown>) =>
  ensureDone(change, async () => {
    const all = await wholeList((page, size) => getMyOrderList(businessType, 0, page, size));
    return all.every((one) => one.id !== id);
  });
