import { Unanswered } from '@/app/core/utils/failure';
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
  /** An order whose answer got lost: it may be there all the same. */
  #lost?: { inputs: string; find: () => Promise<Order | undefined> };

  constructor(private readonly cancel: (order: Order) => Promise<unknown>) {}

  /**
   * The order that is there for the same inputs; other inputs cancel it and make a new one. Where the server can tell the
   * order from others, `find` looks for it when the answer got lost.
   */
  async orderFor(
    inputs: Json,
    make: () => Promise<Order>,
    find?: () => Promise<Order | undefined>,
  ): Promise<Order> {
    const text = encodeJson(inputs);
    await this.findLost();
    if (this.#unpaid?.inputs === text) return this.#unpaid.order;
    // When that is refused it has been paid after all, and there must be no second.
    if (this.#unpaid) await this.cancel(this.#unpaid.order);
    this.#unpaid = undefined;
    try {
      const order = await make();
      this.#unpaid = { inputs: text, order };
      return order;
    } catch (error) {
      if (!find || !(error instanceof Unanswered)) throw error;
      this.#lost = { inputs: text, find };
      const order = await this.findLost();
      if (!order) throw error;
      return order;
    }
  }

  private async findLost(): Promise<Order | undefined> {
    if (!this.#lost) return undefined;
    const { inputs, find } = this.#lost;
    const order = await find();
    this.#lost = undefined;
    if (order) this.#unpaid = { inputs, order };
    return order;
  }

  get unpaid(): Order | undefined {
    return this.#unpaid?.order;
  }

  /** Goes on with an order from an earlier visit. */
  takeUp(inputs: Json, order: Order) {
    this.#unpaid = { inputs: encodeJson(inputs), order };
  }

  /** It is paid, or nobody knows: whatever is bought next is a new purchase. */
  close() {
    this.#unpaid = undefined;
  }
}
