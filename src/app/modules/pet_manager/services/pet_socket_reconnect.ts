const initial = 1000;
const longest = 30_000;

/** How long to wait before the next attempt: 1 s, doubling to 30 s, spread by a fifth so that phones don't all return at once. */
export class PetSocketReconnectBackoff {
  #attempt = 0;

  /** Milliseconds. */
  nextDelay(): number {
    const base = Math.min(initial * 2 ** this.#attempt, longest);
    this.#attempt++;
    const spread = base * 0.2;
    return Math.min(Math.round(base - spread + 2 * spread * Math.random()), longest);
  }

  reset() {
    this.#attempt = 0;
  }
}
