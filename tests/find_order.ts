import { type Business, type Order, ordersOf, states } from '../server/shared/orders.ts';
import type { World } from '../server/world.ts';

/** The latest order in this state, of the buyer and seller with these phone numbers. Throws if there is none. */
export function findOrder(
  world: World,
  business: Business,
  state: number,
  { buyer, seller }: { buyer?: string; seller?: string },
): Order {
  const order = ordersOf(world).find(
    (one) =>
      one.business === business &&
      one.state === state &&
      (buyer === undefined || one.buyer.phone === buyer) &&
      (seller === undefined || one.seller?.phone === seller),
  );
  if (order) return order;
  const [name] = Object.entries(states[business]).find(([, number]) => number === state) ?? [state];
  throw new Error(`there is no ${business} order that is ${name}, with buyer ${buyer} and seller ${seller}`);
}
