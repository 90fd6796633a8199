/** Calls `back` whenever the phone is online again. Returns a function that stops this. */
export function onReconnect(back: () => void): () => void {
  globalThis.addEventListener?.('online', back);
  return () => globalThis.removeEventListener?.('online', back);
}
