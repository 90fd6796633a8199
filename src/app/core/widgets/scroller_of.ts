/** Returns the nearest scrolling ancestor. */
export function scrollerOf(element: HTMLElement): HTMLElement {
  let box = element.parentElement;
  while (box && !/auto|scroll/.test(getComputedStyle(box).overflowY)) box = box.parentElement;
  return box ?? document.documentElement;
}
