/**
 * Keeps what the resident reads where it is while something below it grows, in a list that counts its scroll position
 * from the bottom. Most browsers do that by themselves; those of iPhones don't. Answers how to end it.
 */
export function keepSteady(list: HTMLElement, rows: string): () => void {
  const content = list.lastElementChild;
  if (!content || CSS.supports('overflow-anchor', 'auto')) return () => {};
  let read: Element | null = null;
  let place = 0;
  let isCorrecting = false;
  const remember = () => {
    if (isCorrecting) {
      isCorrecting = false;
      return;
    }
    const { left, top, width, height } = list.getBoundingClientRect();
    read = document.elementFromPoint(left + width / 2, top + height / 2)?.closest(rows) ?? null;
    place = read?.getBoundingClientRect().top ?? 0;
  };
  const growth = new ResizeObserver(() => {
    const drift = read?.isConnected && list.scrollTop < 0 ? read.getBoundingClientRect().top - place : 0;
    if (Math.abs(drift) < 1) return;
    isCorrecting = true;
    list.scrollTop += drift;
  });
  list.addEventListener('scroll', remember, { passive: true });
  growth.observe(content);
  return () => {
    list.removeEventListener('scroll', remember);
    growth.disconnect();
  };
}
