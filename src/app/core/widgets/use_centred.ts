import { useEffect, useRef } from 'react';

/** Returns a ref for a row that scrolls sideways, and scrolls its selected item to the middle. */
export function useCentred<T extends HTMLElement>(chosen: unknown) {
  const row = useRef<T>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: whenever another one is chosen
  useEffect(() => {
    const bar = row.current;
    const mark = bar?.querySelector(':checked, [aria-selected="true"], [aria-checked="true"]');
    const item = mark?.matches('input') ? mark.parentElement : (mark as HTMLElement | null | undefined);
    if (bar && item) bar.scrollLeft = item.offsetLeft - (bar.clientWidth - item.offsetWidth) / 2;
  }, [chosen]);
  return row;
}
