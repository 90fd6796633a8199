/**
 * Keeps what the resident reads where it is while something below it grows, in a list that counts its scroll position
 * from the bottom. Most browsers do that by themselves; those of iPhones don't. Answers how to end it.
 */
export function keepSteady(list: HTMLElement, rows: string): () => void {
  const content = list.lastElementChild;
  if (!content || CSS.supports('overflow-anchor', 'auto')) return () => {};
  let read: Element | null = null;
  let place = 0;
  /** Within the list: fingers don't change it, only growth below does. Both often come in the same frame. */
  const placeOf = (row: Element) => row.getBoundingClientRect().top + list.scrollTop;
  const settle = () => {
    let owed = 0;
    if (read?.isConnected && list.scrollTop < 0) {
      const from = list.scrollTop;
      const growth = placeOf(read) - place;
      if (Math.abs(growth) >= 1) list.scrollTop += growth;
      owed = growth - (list.scrollTop - from);
    }
    const { left, top, width, height } = list.getBoundingClientRect();
    // Between two rows there is none.
    read = document.elementFromPoint(left + width / 2, top + height / 2)?.closest(rows) ?? read;
    place = read ? placeOf(read) - owed : 0;
  };
  const sizes = new ResizeObserver(settle);
  list.addEventListener('scroll', settle, { passive: true });
  sizes.observe(content);
  return () => {
    list.removeEventListener('scroll', settle);
    sizes.disconnect();
  };
}
