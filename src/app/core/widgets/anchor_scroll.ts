/**
 * Keeps the visible rows in place while content below them grows, in a list whose scroll position counts from the
 * bottom. Most browsers do that by themselves (`overflow-anchor`); those of iPhones don't. Returns a function that
 * stops it.
 */
export function anchorScroll(list: HTMLElement, rows: string): () => void {
  const content = list.lastElementChild;
  if (!content || CSS.supports('overflow-anchor', 'auto')) return () => {};
  let read: Element | null = null;
  let place = 0;
  /** A row's position in the list's content. Growth below changes it, scrolling doesn't; both often share a frame. */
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
    // Keeps the previous row if the middle of the list falls between two rows.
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
