/** Passes events to any number of listeners. A listener gets only what is published after it was added. */
export class EventStream<T> {
  #listeners = new Set<(event: T) => void>();
  #closed = false;

  /** Returns a function that removes the listener. */
  listen(listener: (event: T) => void): () => void {
    this.#listeners.add(listener);
    return () => {
      this.#listeners.delete(listener);
    };
  }

  /**
   * Calls the listeners in microtasks: in the order of publishing, across all streams, and only after the publisher has
   * finished what it was doing.
   */
  publish(event: T) {
    if (this.#closed) return;
    for (const listener of this.#listeners)
      queueMicrotask(() => {
        if (this.#listeners.has(listener)) listener(event);
      });
  }

  /** Ends the stream. Events that were published before still reach the listeners. */
  close() {
    this.#closed = true;
  }
}
