import { makeObservable, observableRef } from 'mobx';

/** In pixels, until a message has been drawn. */
const usualHeight = 150;

/** Places are counted from the newest message, which has 0: older ones that come on top change none. */
interface Drawn {
  from: number;
  /** The first place beyond. */
  to: number;
  /** How much room the newer and the older messages take that aren't drawn. */
  below: number;
  above: number;
}

/**
 * Which messages of a chat to draw. All distances count from the end of the chat, so what is only guessed, the height of
 * older messages, moves nothing that the resident sees.
 */
export class ChatWindow<T extends object> {
  drawn: Drawn = { from: 0, to: 0, below: 0, above: 0 };
  /** False while messages wait for their frame. */
  isComplete = true;

  #items: readonly T[] = [];
  #heights = new WeakMap<T, number>();

  constructor() {
    makeObservable(this, { drawn: observableRef });
  }

  setItems(items: readonly T[]) {
    this.#items = items;
  }

  get height() {
    return this.#sum(0, this.#items.length);
  }

  measured(item: T, height: number) {
    this.#heights.set(item, height);
  }

  /**
   * Draws what lies between two distances, and goes on to what is up to `ahead` beyond them: there only `fresh` messages
   * may be new, because each takes a good part of a frame. Answers whether anything changes.
   */
  draw(start: number, end: number, ahead = 0, fresh = 0): boolean {
    const seen = this.#between(start, end);
    const near = this.#between(start - ahead, end + ahead);
    let { from, to } = this.drawn;
    if (from >= seen.to || to <= seen.from) ({ from, to } = seen);
    // What went out of reach goes along when the next one comes.
    if (from > near.from || to < near.to) {
      from = Math.min(Math.max(from, near.from), seen.from);
      to = Math.max(Math.min(to, near.to), seen.to);
    }
    for (let left = fresh; left > 0 && (from > near.from || to < near.to); left--) {
      // First where the resident would sooner come to an end.
      if (to < near.to && (from === near.from || to - seen.to <= seen.from - from)) to++;
      else from--;
    }
    this.isComplete = from <= near.from && to >= near.to;

    const [below, above] = [this.#sum(0, from), this.#sum(to, this.#items.length)];
    const { drawn } = this;
    if (drawn.from === from && drawn.to === to && drawn.below === below && drawn.above === above)
      return false;
    this.drawn = { from, to, below, above };
    return true;
  }

  #heightAt(place: number) {
    const item = this.#items[this.#items.length - 1 - place];
    return (item && this.#heights.get(item)) ?? usualHeight;
  }

  #sum(from: number, to: number) {
    let sum = 0;
    for (let place = from; place < to; place++) sum += this.#heightAt(place);
    return sum;
  }

  #between(start: number, end: number) {
    const count = this.#items.length;
    let [from, edge] = [0, 0];
    while (from < count - 1 && edge + this.#heightAt(from) <= start) edge += this.#heightAt(from++);
    let to = from;
    while (to < count && (edge < end || to === from)) edge += this.#heightAt(to++);
    return { from, to };
  }
}
