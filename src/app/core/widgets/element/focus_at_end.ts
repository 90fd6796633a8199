/** Focuses a field, with the cursor behind its text. Browsers put it before a text of several lines. */
export function focusAtEnd(field: HTMLInputElement | HTMLTextAreaElement | null) {
  if (!field) return;
  // The page or sheet may still be sliding in. Scrolling to the field would make it jump.
  field.focus({ preventScroll: true });
  field.setSelectionRange(field.value.length, field.value.length);
  // Browsers only scroll to the cursor when something is typed.
  field.scrollTop = field.scrollHeight;
}
