import { setTimeout as sleep } from 'node:timers/promises';
import type { Browser } from 'playwright-core';
import type { StandIn } from '../server/stand_in.ts';
import { BenchPage } from './bench_page.ts';

/** What a new phone fetches until the sign-in page is there, and how long that and the page after it take. */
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
  // With the pictures of the page, but not yet the code of all others.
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
      // The first frame with the next page in it, and the one that shows it.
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
