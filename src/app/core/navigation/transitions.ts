import { prefersReducedMotion } from '@/platform/reduced_motion';
import { Entry } from './entry';
import type { StackItem } from './stack_item';

const out = 'cubic-bezier(.22, .8, .3, 1)';

/** How far the page underneath moves while another slides over it, as a fraction of its width. */
export const parallax = -0.25;

export async function animate(element: Element | null, frames: Keyframe[], duration: number) {
  const options = { duration: prefersReducedMotion() ? 1 : duration, easing: out, fill: 'both' } as const;
  const motion = element?.animate(frames, options);
  // A cancelled animation rejects, as when its element is removed. That counts as ended.
  await motion?.finished.catch(() => undefined);
  return motion;
}

export function pageBelow(element: Element): HTMLElement | null {
  let below = element.previousElementSibling;
  while (below && !below.hasAttribute('data-route')) below = below.previousElementSibling;
  return below as HTMLElement | null;
}

const translated = (part: number) => ({ transform: `translateX(${part * 100}%)` });
/** The position to which a swipe has moved the page, or its normal place. */
const currentPosition = (element: HTMLElement | null) => ({
  transform: element?.style.transform || 'translateX(0)',
});

export const enter = (item: StackItem, element: HTMLElement) =>
  item instanceof Entry ? enterPage(element, item.motion) : enterOverlay(element);

export const leave = (item: StackItem, element: HTMLElement) =>
  item instanceof Entry ? leavePage(element) : leaveOverlay(element);

const belowScreen = { transform: 'translateY(100%)' };

async function enterOverlay(element: HTMLElement) {
  const [veil = null, panel = null] = element.children;
  animate(veil, [{ opacity: 0 }, { opacity: 1 }], 180);
  if (panel?.hasAttribute('data-sheet')) await animate(panel, [belowScreen, {}], 320);
  else await animate(panel, [{ opacity: 0, transform: 'scale(.94)' }, {}], 240);
}

async function leaveOverlay(element: HTMLElement) {
  const [veil = null, panel = null] = element.children;
  animate(veil, [{}, { opacity: 0 }], 180);
  await animate(panel, [{}, panel?.hasAttribute('data-sheet') ? belowScreen : { opacity: 0 }], 180);
}

async function enterPage(element: HTMLElement, motion: Entry['motion']) {
  if (motion === 'none') return;
  if (motion === 'fade') {
    await animate(element, [{ opacity: 0 }, { opacity: 1 }], 240);
    return;
  }
  const moves = [
    animate(element, [translated(1), translated(0)], 320),
    animate(pageBelow(element), [translated(0), translated(parallax)], 320),
  ];
  // Resets both pages to their normal position. The page underneath is covered by now, so nobody sees it jump.
  for (const move of await Promise.all(moves)) move?.cancel();
}

async function leavePage(element: HTMLElement) {
  const below = pageBelow(element);
  const from = below?.style.transform ? currentPosition(below) : translated(parallax);
  const moves = [
    animate(element, [currentPosition(element), translated(1)], 280),
    animate(below, [from, translated(0)], 280),
  ];
  if (below) below.style.transform = '';
  const [, back] = await Promise.all(moves);
  back?.cancel();
}
