import { setTimeout as sleep } from 'node:timers/promises';
import type { Browser } from 'playwright-core';
import type { StandIn } from '../server/stand_in.ts';
import { BenchPage } from './bench_page.ts';

/** Measures how much a new phone fetches for the sign-in page, and how long that page and the next one take to open. */
export async function openSignIn(browser: Browser, standIn: StandIn, slowdown: number) {
  const page = await BenchPage.open(browser);
  await page.slowDown(slowdown);
  await page.atStart(() => {
    const look = () =>
      document.body?.textContent?.includes('欢迎使用')
        ? Object.assign(window, { seen: performance.now() })
        : requestAnimationFrame(look);
    requestAnimationFrame(look);
  });
  await page.goto(standIn.url);
  // By then the page's pictures have loaded, but the code of the other pages isn't prefetched yet.
  await sleep(1500);
  const start = await page.evaluate(() => ({
    paint: performance.getEntriesByName('first-contentful-paint')[0]?.startTime ?? 0,
    seen: (window as unknown as { seen: number }).seen,
    sizes: [...performance.getEntriesByType('navigation'), ...performance.getEntriesByType('resource')].map(
      (entry) => (entry as PerformanceResourceTiming).transferSize,
    ),
  }));
  const bytes = start.sizes.reduce((sum, size) => sum + size);
  await sleep(1500);

  await page.evaluate(() => {
    const follow = ({ timeStamp }: Event) => {
      // The page is on the screen one frame after it is in the document.
      const shown = () => Object.assign(window, { opened: performance.now() - timeStamp });
      const look = () =>
        requestAnimationFrame(document.querySelector('[data-route="/common/web"]') ? shown : look);
      requestAnimationFrame(look);
    };
    addEventListener('click', follow, { once: true });
  });
  const { late } = await page.frames(async () => {
    await page.tap('[data-route="/login"] a');
    await sleep(1000);
    await page.tap('[aria-label="返回"]');
    await sleep(1000);
  });
  const opened = await page.evaluate(() => (window as unknown as { opened: number }).opened);
  await page.close();
  return { bytes, paint: start.paint, seen: start.seen, opened, late };
}
