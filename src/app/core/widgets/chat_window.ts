import { compareShallow, makeObservable, observableRef } from 'mobx';

/** In pixels: the assumed height of a message that hasn't been rendered yet. */
const usualHeight = 150;

/** The rendered messages. Places count from the newest message (0), so older ones that load above change none. */
interface Drawn {
  from: number;
  /** Exclusive. */
  to: number;
  /** The total heights of the newer and of the older messages that aren't rendered. */
  below: number;
  above: number;
}

/**
 * Decides which messages of a chat are rendered. All distances count from the end of the chat, so a wrong estimate of
 * the height of older messages moves nothing on the screen.
 */
export class ChatWindow<T extends object> {
  drawn: Drawn = { from: 0, to: 0, below: 0, above: 0 };
  /** False while some messages within reach aren't rendered yet. */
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

  /** Whether the message has been rendered before. */
  knows(item: T): boolean {
    return this.#heights.has(item);
  }

  /**
   * Updates `drawn`: all messages between the distances `start` and `end`, and those up to `ahead` beyond. Of the
   * latter, each call adds at most `fresh`, because one takes a good part of a frame. Returns whether `drawn` has
   * changed.
   */
  draw(start: number, end: number, ahead = 0, fresh = 0): boolean {
    const seen = this.#between(start, end);
    const near = this.#between(start - ahead, end + ahead);
    let { from, to } = this.drawn;
    if (from >= seen.to || to <= seen.from) ({ from, to } = seen);
    // Messages that are out of reach are only removed when others are added, which saves a render.
    if (from > near.from || to < near.to) {
      from = Math.min(Math.max(from, near.from), seen.from);
      to = Math.max(Math.min(to, near.to), seen.to);
    }
    for (let left = fresh; left > 0 && (from > near.from || to < near.to); left--) {
      // Adds to the side with fewer messages beyond the visible ones.
      if (to < near.to && (from === near.from || to - seen.to <= seen.from - from)) to++;
      else from--;
    }
    this.isComplete = from <= near.from && to >= near.to;

    const drawn = { from, to, below: this.#sum(0, from), above: this.#sum(to, this.#items.length) };
    if (compareShallow(drawn, this.drawn)) return false;
    this.drawn = drawn;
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
