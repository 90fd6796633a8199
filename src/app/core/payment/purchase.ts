import { encodeJson, type Json } from '@/app/core/utils/json_value';

/**
 * One order for one purchase, however often it takes to pay: where paying makes the order first, a cancelled or failed
 * payment leaves it behind, and the next try must not make another.
 *
 *   purchase = new Purchase<MallOrder>(({ id }) => cancelMallOrder(id));
 *   order: () => this.purchase.orderFor(payload, () => makeOrder(payload))
 */
export class Purchase<Order> {
  #unpaid?: { inputs: string; order: Order };

  constructor(private readonly cancel: (order: Order) => Promise<unknown>) {}

  /** The order that is there for the same inputs; other inputs cancel it and make a new one. */
  async orderFor(inputs: Json, make: () => Promise<Order>): Promise<Order> {
    const text = encodeJson(inputs);
    if (this.#unpaid?.inputs === text) return this.#unpaid.order;
    // When that is refused it has been paid after all, and there must be no second.
    if (this.#unpaid) await this.cancel(this.#unpaid.order);
    this.#unpaid = undefined;
    const order = await make();
    this.#unpaid = { inputs: text, order };
    return order;
  }

  /** It is paid, or nobody knows: whatever is bought next is a new purchase. */
  close() {
    this.#unpaid = undefined;
  }
}
