import { makeObservable, observable, observableRef } from 'mobx';

interface Card<T> {
  readonly key: string;
  item: T;
  index: number;
  /** Unknown until the card has been drawn. */
  height?: number;
  column: number;
  /** A card that has been seen never changes sides. */
  isSettled: boolean;
  top: number;
  /** How far down the columns reach with this card in place. */
  ends: number[];
}

/**
 * Where cards of different heights stand: each one goes to the column that is shortest so far. Cards get their place in
 * order and only when the resident comes near, so a long list costs no more than a short one.
 */
export class MasonryLayout<T> {
  /** The cards to draw. */
  drawn: Card<T>[] = [];
  /** Of all cards together, estimated where nobody has been yet. */
  height = 0;
  /** False while cards wait for their frame. */
  isComplete = true;

  #cards: Card<T>[] = [];
  #byKey = new Map<string, Card<T>>();
  /** So many cards, from the first one on, have a place. */
  #placed = 0;
  /** The places of what is drawn. */
  #picture = '';
  #usualHeight = 200;
  #width = 0;

  constructor(private readonly columns: number) {
    makeObservable(this, { drawn: observableRef, height: observable });
  }

  setItems(items: readonly T[]) {
    const known = this.#byKey;
    this.#byKey = new Map();
    let isSame = true;
    this.#cards = items.map((item, index) => {
      // The id, so that a refreshed list keeps its cards; the place where there is none or it comes twice.
      const id = String((item as { id?: unknown } | null)?.id || `#${index}`);
      const key = this.#byKey.has(id) ? `#${index}` : id;
      const card = known.get(key) ?? { key, item, index, column: 0, isSettled: false, top: 0, ends: [] };
      isSame &&= this.#cards[index] === card;
      if (!isSame) {
        card.isSettled = false;
        this.#placed = Math.min(this.#placed, index);
      }
      this.#byKey.set(key, card);
      return Object.assign(card, { item, index });
    });
    this.#placed = Math.min(this.#placed, items.length);
    const heights = this.#cards.flatMap(({ height }) => height ?? []);
    if (heights.length > 0)
      this.#usualHeight = heights.reduce((sum, height) => sum + height) / heights.length;
    this.#picture = '';
  }

  /** Takes the sizes of what is drawn now. */
  measured(width: number, heights: [key: string, height: number][]) {
    if (this.#width && width !== this.#width) {
      // Everything on a card grows with the screen; those out of sight are measured again when they come back.
      for (const card of this.#cards) if (card.height) card.height *= width / this.#width;
      this.#placed = 0;
    }
    this.#width = width;
    for (const [key, height] of heights) {
      const card = this.#byKey.get(key);
      if (!card || card.height === height) continue;
      card.height = height;
      this.#placed = Math.min(this.#placed, card.index);
    }
  }

  /**
   * Chooses what to draw: the cards between two heights, and those up to `ahead` beyond them. Of the latter only `fresh`
   * may be new, because a card takes a good part of a frame. Answers whether anything changes.
   */
  draw(top: number, bottom: number, ahead = 0, fresh = 0): boolean {
    this.#placeUntil(bottom + ahead);
    const old = new Set(this.drawn);
    let left = fresh;
    let isComplete = true;
    const cards: Card<T>[] = [];
    for (let i = 0; i < this.#placed; i++) {
      const card = this.#cards[i] as Card<T>;
      const end = this.#endOf(card);
      if (card.top >= bottom + ahead || end <= top - ahead) continue;
      const isSeen = card.top < bottom && end > top;
      if (isSeen || old.has(card) || left-- > 0) cards.push(card);
      else isComplete = false;
    }
    this.isComplete = isComplete;

    const picture = cards.map(({ key, column, top }) => `${key} ${column} ${top}`).join();
    if (picture === this.#picture) return false;
    this.#picture = picture;
    this.drawn = cards;
    return true;
  }

  #endOf(card: Card<T>) {
    return card.top + (card.height ?? this.#usualHeight);
  }

  #placeUntil(bottom: number) {
    const count = this.#cards.length;
    let ends = this.#cards[this.#placed - 1]?.ends ?? new Array<number>(this.columns).fill(0);
    while (this.#placed < count && Math.min(...ends) < bottom) {
      const card = this.#cards[this.#placed] as Card<T>;
      if (!card.isSettled) card.column = ends.indexOf(Math.min(...ends));
      card.isSettled = card.height !== undefined;
      card.top = ends[card.column] as number;
      card.ends = ends = ends.with(card.column, this.#endOf(card));
      this.#placed++;
    }
    const rest = ((count - this.#placed) * this.#usualHeight) / this.columns;
    const height = Math.max(...ends) + rest;
    // An estimate in large steps, or each new card would change it.
    this.height = rest ? Math.ceil(height / 2000) * 2000 : height;
  }
}
