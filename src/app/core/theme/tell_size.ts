/**
 * Tells the styles in an element how large it is: `--width` and `--height`. Older web views have no container units.
 * Not for lists: they would jump when the keyboard closes, as their styles learn the new size only after the layout.
 */
export function tellSize(element: HTMLElement | null) {
  if (!element) return;
  const observer = new ResizeObserver((sizes) => {
    for (const { contentRect } of sizes) {
      element.style.setProperty('--width', `${contentRect.width}px`);
      element.style.setProperty('--height', `${contentRect.height}px`);
    }
  });
  observer.observe(element);
  return () => observer.disconnect();
}
