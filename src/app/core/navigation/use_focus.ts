import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react';
import { lastTapped } from './forgiving_taps';
import { nav } from './navigator';
import type { StackItem } from './stack_item';

/** A page without an `h1` has a head of its own; its `h2` stand further down. */
const titleOf = (frame: Element) =>
  [...frame.querySelectorAll<HTMLElement>(frame.matches('main') ? 'h1' : 'h1, h2, h3')].find(
    // Tabs that aren't chosen keep theirs.
    (title) => title.closest('[inert]')?.contains(frame) !== false && (title.checkVisibility?.() ?? true),
  );

const dialogOf = (frame: Element) => frame.querySelector<HTMLElement>(':scope > [role="dialog"]');

/** Mostly the arrow that leads back, as in other apps. */
const firstButtonOf = (frame: Element) =>
  frame.querySelector<HTMLElement>('button:not(:disabled, .unseen, [inert] *)');

/** After typing, the browser would draw a ring around it, as for somebody who got there with the Tab key. */
function focusQuietly(element: HTMLElement) {
  element.style.outline = 'none';
  element.addEventListener('blur', () => element.style.removeProperty('outline'), { once: true });
  element.focus({ preventScroll: true });
}

/**
 * Where screen readers go on reading: at the title of what has opened, or else its first button, unless a field in there
 * has the focus, and at the button that opened it once it has closed. Answers the title's id. A menu without a title is
 * called as its button.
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
    const has = box.contains(document.activeElement);
    // The next page may be there already, with a finger in one of its fields.
    if (phase === 'settled' && !has && item === nav.top) {
      const start = titleOf(box) ?? dialogOf(box) ?? firstButtonOf(box) ?? box;
      if (!start.matches('button')) start.tabIndex = -1;
      focusQuietly(start);
    }
    const isFree = has || document.activeElement === document.body;
    if (phase === 'leaving' && isFree && opener.current) focusQuietly(opener.current);
  }, [frame, phase, item]);

  return id;
}
