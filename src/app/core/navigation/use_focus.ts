import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react';
import { lastTapped } from './forgiving_taps';
import { nav } from './navigator';
import type { StackItem } from './stack_item';

/** False in main tabs that aren't selected. */
const isShown = (element: Element) =>
  element.checkVisibility?.() ?? getComputedStyle(element).visibility === 'visible';

/** The heading that names a page, dialog or sheet. On a page only an `h1` counts, as each `h2` stands further down. */
const titleOf = (frame: Element) =>
  [...frame.querySelectorAll<HTMLElement>(frame.matches('main') ? 'h1' : 'h1, h2, h3')].find(
    // Skips headings in tabs that aren't selected, which are `inert`.
    (title) => title.closest('[inert]')?.contains(frame) !== false && isShown(title),
  );

const dialogOf = (frame: Element) => frame.querySelector<HTMLElement>(':scope > [role="dialog"]');

/** Usually the back arrow. */
const firstButtonOf = (frame: Element) =>
  [...frame.querySelectorAll<HTMLElement>('button:not(:disabled, .visually-hidden, [inert] *)')].find(
    isShown,
  );

/** Focuses an element without the ring that browsers draw after any typing, as if the Tab key had been used. */
export function focusQuietly(element: HTMLElement) {
  element.style.outline = 'none';
  element.addEventListener('blur', () => element.style.removeProperty('outline'), { once: true });
  element.focus({ preventScroll: true });
}

function focusStart(frame: HTMLElement) {
  const start = titleOf(frame) ?? dialogOf(frame) ?? firstButtonOf(frame) ?? frame;
  if (!start.matches('button')) start.tabIndex = -1;
  focusQuietly(start);
}

/**
 * For what has closed within a page: moves the focus back to the button that opened it or, if that is gone, to the start
 * of the page.
 */
export function focusAfterClosing(page: StackItem, opener: HTMLElement | null) {
  const frame = document.querySelector<HTMLElement>(`[data-item="${page.id}"]`);
  if (!frame || page !== nav.top || document.activeElement !== document.body) return;
  if (opener?.isConnected) focusQuietly(opener);
  else focusStart(frame);
}

/**
 * Moves the focus, where screen readers go on reading. When an item opens: to its title, else to the dialog or the
 * first button, unless one of its fields has the focus. When it closes: to the button that opened it.
 * Returns the id of the title. A dialog without one gets the label of the button that opened it.
 */
export function useFocus(frame: RefObject<HTMLElement | null>, item: StackItem): string {
  const id = `title-${item.id}`;
  const opener = useRef<HTMLElement>(null);
  const { phase } = item;

  useLayoutEffect(() => {
    opener.current = lastTapped();
    const button = opener.current;
    const title = frame.current && titleOf(frame.current);
    if (title) title.id ||= id;
    else if (frame.current && button)
      dialogOf(frame.current)?.setAttribute('aria-label', button.ariaLabel || button.textContent || '');
  }, [frame, id]);

  useEffect(() => {
    const box = frame.current;
    if (!box) return;
    const hasFocus = box.contains(document.activeElement);
    // Not when another page is on top by now: one of its fields may have the focus.
    if (phase === 'settled' && !hasFocus && item === nav.top) focusStart(box);
    const isFree = hasFocus || document.activeElement === document.body;
    if (phase === 'leaving' && isFree && opener.current) focusQuietly(opener.current);
  }, [frame, phase, item]);

  return id;
}
