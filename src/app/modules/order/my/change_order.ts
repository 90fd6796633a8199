import { refreshOrdersIfLeft } from '@/app/core/navigation/open_lists';
import { ensureDone } from '@/app/core/utils/ensure_done';
import { Outdated, SignedOut, Unanswered } from '@/app/core/utils/failure';
import type { MyOrderModel } from '@/app/data/models/order/my_order';
import { findMyOrder } from '@/app/data/providers/my_order';
import { buildDisplayInfo } from './my_order_display_info';

/**
 * Throws `Outdated` when the order's status has changed since it was shown: by the shop, by the neighbour, or by the
 * buyer on another phone.
 */
export async function ensureUnchanged({ businessType, id, orderStatus }: MyOrderModel) {
  const now = await findMyOrder(businessType, id);
  if (now && now.orderStatus !== orderStatus) throw new Outdated(movedOnText(now));
}

export function movedOnText(now: MyOrderModel): string {
  const { statusText } = buildDisplayInfo(now);
  // Statuses that only a later version knows have no text.
  return `订单${statusText ? `已变为“${statusText}”` : '状态已改变'}，请核对后再操作`;
}

/**
 * Sends a change of an order's status. If no response arrives, the change counts as made when the order then has one
 * of the statuses in `proof`. These must be statuses that only this change leads to, because the shop or the neighbour
 * may have changed the order meanwhile.
 */
export async function changeOrder(order: MyOrderModel, change: () => Promise<unknown>, ...proof: number[]) {
  const { businessType, id } = order;
  try {
    const isDone = async () => {
      const now = await findMyOrder(businessType, id);
      return now !== undefined && proof.includes(now.orderStatus);
    };
    await refreshOrdersIfLeft(ensureDone(change, isDone));
  } catch (error) {
    if ([Unanswered, SignedOut, Outdated].some((kind) => error instanceof kind)) throw error;
    // The usual reason for a refusal is that the order's status has changed: then say so.
    const reason = await ensureUnchanged(order).catch((moved) => moved);
    throw reason instanceof Outdated ? reason : error;
  }
}

/** Sends a deletion. If no response arrives, it counts as made when the order can't be found any more. */
export const removeOrder = ({ businessType, id }: MyOrderModel, change: () => Promise<unknown>) =>
  ensureDone(change, async () => (await findMyOrder(businessType, id)) === undefined);
