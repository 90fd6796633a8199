import { ensureDone } from '@/app/core/utils/ensure_done';
import { Failure, noticeText, Unanswered } from '@/app/core/utils/failure';
import { encodeJson, type Json } from '@/app/core/utils/json_value';
import { leftPurchases } from './left_purchases';

/** How an order stands with its money; nothing when it can't be found any more. */
export type MoneyStand = 'unpaid' | 'paid' | 'cancelled' | undefined;

/** Somebody wants to pay what is paid: there is nothing left to do but to look at it. */
export class PaidAlready extends Failure {
  constructor(message = '订单已支付，请在订单中查看') {
    super(message);
  }
}

interface Remembered<Order> {
  inputs: string;
  order: Order;
}

/**
 * One order for one purchase, however often it takes to pay: where paying makes the order first, a cancelled or failed
 * payment leaves it behind, and the next try must not make another.
 *
 *   purchase = new Purchase<MallOrder>(({ id }) => cancelMallOrder(id), ({ id }) => standOf(id));
 *   order: () => this.purchase.orderFor(payload, () => makeOrder(payload))
 */
export class Purchase<Order> {
  #unpaid?: Remembered<Order>;
  /** An order whose answer got lost: it may be there all the same. */
  #lost?: { inputs: string; find: () => Promise<Order | undefined> };

  /**
   * With `look`, which asks the server how an order stands, the phone remembers it, too: the same choices go on with it
   * after the page was left.
   */
  constructor(
    private readonly cancel: (order: Order) => Promise<unknown>,
    private readonly look?: (order: Order) => Promise<MoneyStand>,
  ) {}

  /**
   * The order that is there for the same inputs; other inputs cancel it and make a new one, as does `anew`. Where the
   * server can tell the order from others, `find` looks for it when the answer got lost.
   */
  async orderFor(
    inputs: Json,
    make: () => Promise<Order>,
    { find, anew = false }: { find?: () => Promise<Order | undefined>; anew?: boolean } = {},
  ): Promise<Order> {
    const text = encodeJson(inputs);
    await this.findLost();
    const isSame = this.unpaidFor(inputs) !== undefined;
    const waiting = await this.stillUnpaid();
    if (waiting && isSame && !anew) return waiting;
    // When that is refused it has been paid after all, and there must be no second.
    if (waiting) await this.giveUp(waiting);
    await this.close();
    try {
      return await this.remember({ inputs: text, order: await make() });
    } catch (error) {
      if (!find || !(error instanceof Unanswered)) throw error;
      this.#lost = { inputs: text, find };
      const order = await this.findLost();
      if (!order) throw error;
      return order;
    }
  }

  /** That costs nobody anything: without an answer the order tells what became of it, or another tap tries again. */
  private async giveUp(order: Order) {
    const isOver = async () => {
      const stand = this.look ? await this.look(order) : 'unpaid';
      return stand === undefined || stand === 'cancelled';
    };
    try {
      await ensureDone(() => this.cancel(order), isOver);
    } catch (error) {
      throw error instanceof Unanswered ? new Failure(noticeText(error)) : error;
    }
  }

  /** The order that waits for its money, from this page or from an earlier visit with the same choices. */
  unpaidFor(inputs: Json): Order | undefined {
    const text = encodeJson(inputs);
    const left = this.look && !this.#unpaid && leftPurchases.find(text);
    if (left) this.#unpaid = { inputs: text, order: left as Order };
    return this.#unpaid?.inputs === text ? this.#unpaid.order : undefined;
  }

  /** The same, as the server has it: what was cancelled or has lapsed meanwhile is forgotten, and what is paid fails. */
  async lookUp(inputs: Json): Promise<Order | undefined> {
    return this.unpaidFor(inputs) && this.stillUnpaid();
  }

  private async stillUnpaid(): Promise<Order | undefined> {
    if (!this.#unpaid) return undefined;
    const { order } = this.#unpaid;
    const stand = this.look ? await this.look(order) : 'unpaid';
    if (stand === 'unpaid') return order;
    await this.close();
    if (stand === 'paid') throw new PaidAlready();
    return undefined;
  }

  private async findLost(): Promise<Order | undefined> {
    if (!this.#lost) return undefined;
    const { inputs, find } = this.#lost;
    const order = await find();
    this.#lost = undefined;
    return order && this.remember({ inputs, order });
  }

  private async remember(made: Remembered<Order>): Promise<Order> {
    this.#unpaid = made;
    if (this.look) await leftPurchases.keep(made.inputs, made.order as object);
    return made.order;
  }

  /** It is paid: whatever is bought next is a new purchase. */
  async close() {
    const before = this.#unpaid;
    this.#unpaid = undefined;
    if (before && this.look) await leftPurchases.forget(before.inputs);
  }
}
