import type { Page } from 'playwright-core';

/** Returns a function that touches the screen with one or more fingers. Playwright itself can only tap. */
export async function fingers(page: Page) {
  const phone = await page.context().newCDPSession(page);
  return (type: 'touchStart' | 'touchMove' | 'touchEnd', ...points: [x: number, y: number][]) =>
    phone.send('Input.dispatchTouchEvent', { type, touchPoints: points.map(([x, y], id) => ({ x, y, id })) });
}

/** Pulls a list down far enough to reload it. */
export async function pullDown(page: Page, x: number, y: number) {
  const touch = await fingers(page);
  await touch('touchStart', [x, y]);
  for (let moved = 10; moved <= 200; moved += 10) await touch('touchMove', [x, y + moved]);
  await touch('touchEnd');
}
