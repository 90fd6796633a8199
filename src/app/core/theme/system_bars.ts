import { untilForeground } from '@/platform/app_lifecycle';
import { wait } from '@/platform/clock';
import { isNative } from '@/platform/native';
import { setBarsFor } from '@/platform/system_bars';

/** What the page shows behind the phone's status bar. Pictures count as light, except within `data-ground="dark"`. */
function ground(): 'dark' | 'light' {
  // Older Android web views begin below the status bar, which has a light background then.
  if (Number.parseFloat(getComputedStyle(document.documentElement).getPropertyValue('--top')) === 0)
    return 'light';
  // On a wide screen, the clock is beside the app's frame.
  if (!document.elementFromPoint(8, 8)?.closest('.app')) return 'light';
  for (const element of document.elementsFromPoint(innerWidth / 2, 8)) {
    if (element.closest('[data-ground="dark"]')) return 'dark';
    if (element.matches('video')) return 'dark';
    const { backgroundColor, backgroundImage } = getComputedStyle(element);
    const [red = 0, green = 0, blue = 0, opacity = 1] = (backgroundColor.match(/[\d.]+/g) ?? []).map(Number);
    if (opacity > 0.4) return 0.3 * red + 0.6 * green + 0.1 * blue < 130 ? 'dark' : 'light';
    if (element.matches('img') || backgroundImage.startsWith('url')) return 'light';
  }
  return 'light';
}

/** Keeps the phone's clock readable: every 400 ms, its colour is adapted to what the page shows behind it. */
export async function adaptStatusBar() {
  if (!isNative()) return;
  // Unknown at first: when an iPhone has reloaded the page, the clock still has the colour from before.
  let shown: string | undefined;
  while (true) {
    await wait(400);
    // The page may run on in the background, where this would cost battery all night.
    await untilForeground();
    const now = ground();
    if (now !== shown) setBarsFor(now);
    shown = now;
  }
}
