/** Events for any number of listeners; each hears what is published after it began to listen. */
export class EventStream<T> {
  #listeners = new Set<(event: T) => void>();
  #closed = false;

  /** Answers how to stop listening. */
  listen(listener: (event: T) => void): () => void {
    this.#listeners.add(listener);
    return () => {
      this.#listeners.delete(listener);
    };
  }

  /**
   * Microtasks run in the order in which they were queued. So listeners hear events in the order of publishing, across
   * all streams, and only after the publisher has finished what it was doing.
   */
  publish(event: T) {
    if (this.#closed) return;
    for (const listener of this.#listeners)
      queueMicrotask(() => {
        if (this.#listeners.has(listener)) listener(event);
      });
  }

  /** What was published before is still heard. */
  close() {
    this.#closed = true;
  }
}
