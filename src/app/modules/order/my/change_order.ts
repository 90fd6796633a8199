import { ensureDone } from '@/app/core/utils/ensure_done';
import type { MyOrderModel } from '@/app/data/models/order/my_order';
import { findMyOrder } from '@/app/data/providers/my_order';

/**
 * Sends what moves an order on. Without an answer, only the states that this change alone leads to prove it: the shop or
 * the neighbour may have moved the order on meanwhile.
 */
export const changeOrder = (
  { businessType, id }: MyOrderModel,
  change: () => Promise<unknown>,
  ...proof: number[]
) =>
  ensureDone(change, async () => {
    const now = await findMyOrder(businessType, id);
    return now !== undefined && proof.includes(now.orderStatus);
  });

/** Sends what takes an order off the list. */
export const removeOrder = ({ businessType, id }: MyOrderModel, change: () => Promise<unknown>) =>
  ensureDone(change, async () => (await findMyOrder(businessType, id)) === undefined);
