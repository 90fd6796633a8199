import { seenInLists } from '@/app/core/navigation/open_lists';
import { ensureDone } from '@/app/core/utils/ensure_done';
import { Outdated, SignedOut, Unanswered } from '@/app/core/utils/failure';
import type { MyOrderModel } from '@/app/data/models/order/my_order';
import { findMyOrder } from '@/app/data/providers/my_order';
import { buildDisplayInfo } from './my_order_display_info';

/** Fails when somebody has moved the order on since it was shown: the shop, the neighbour, or its buyer on another phone. */
export async function ensureAsShown({ businessType, id, orderStatus }: MyOrderModel) {
  const now = await findMyOrder(businessType, id);
  if (now && now.orderStatus !== orderStatus) throw new Outdated(movedOnText(now));
}

export const movedOnText = (now: MyOrderModel) =>
  `订单已变为“${buildDisplayInfo(now).statusText}”，请核对后再操作`;

/**
 * Sends what moves an order on. Without an answer, only the states that this change alone leads to prove it: the shop or
 * the neighbour may have moved the order on meanwhile.
 */
export async function changeOrder(order: MyOrderModel, change: () => Promise<unknown>, ...proof: number[]) {
  const { businessType, id } = order;
  try {
    const isDone = async () => {
      const now = await findMyOrder(businessType, id);
      return now !== undefined && proof.includes(now.orderStatus);
    };
    await seenInLists(ensureDone(change, isDone));
  } catch (error) {
    if ([Unanswered, SignedOut, Outdated].some((kind) => error instanceof kind)) throw error;
    // Mostly it was refused because of how the order stands by now.
    const reason = await ensureAsShown(order).catch((moved) => moved);
    throw reason instanceof Outdated ? reason : error;
  }
}

/** Sends what takes an order off the list. */
export const removeOrder = ({ businessType, id }: MyOrderModel, change: () => Promise<unknown>) =>
  ensureDone(change, async () => (await findMyOrder(businessType, id)) === undefined);
