/** Calls `listener` when the resident enters a text field, and when they leave it. */
export function onTyping(listener: (isTyping: boolean) => void) {
  const page = globalThis.document;
  page?.addEventListener('focusin', ({ target }) => listener((target as Element).matches('input, textarea')));
  page?.addEventListener('focusout', () => listener(false));
}
