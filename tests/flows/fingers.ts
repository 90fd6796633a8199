import type { Page } from 'playwright-core';

/** Fingers on the screen, each at its own point; Playwright itself only taps. */
export async function fingers(page: Page) {
  const phone = await page.context().newCDPSession(page);
  return (type: 'touchStart' | 'touchMove' | 'touchEnd', ...points: [x: number, y: number][]) =>
    phone.send('Input.dispatchTouchEvent', { type, touchPoints: points.map(([x, y], id) => ({ x, y, id })) });
}

/** Far enough to load a list anew. */
export async function pullDown(page: Page, x: number, y: number) {
  const touch = await fingers(page);
  await touch('touchStart', [x, y]);
  for (let moved = 10; moved <= 200; moved += 10) await touch('touchMove', [x, y + moved]);
  await touch('touchEnd');
}
