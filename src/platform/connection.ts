/** Runs `back` whenever the phone has its connection back. Answers how to stop that. */
export function onConnection(back: () => void): () => void {
  globalThis.addEventListener?.('online', back);
  return () => globalThis.removeEventListener?.('online', back);
}
