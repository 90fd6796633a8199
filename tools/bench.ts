// `npm run bench`: what the start costs, how a change of page feels, and how lists scroll, on a CPU four times slower than this one.
import { setTimeout as sleep } from 'node:timers/promises';
import { chromium } from 'playwright-core';
import { startStandIn } from '../server/stand_in.ts';
import buildApp from '../tests/flows/build.ts';
import { scrollChat } from './bench_chat.ts';
import { scrollCards } from './bench_list.ts';
import { BenchPage } from './bench_page.ts';
import { startSignedIn } from './bench_start.ts';
import { chromiumPath } from './chromium.ts';

const slowdown = 4;
const rounds = 5;
/** Of what takes longer. */
const longRounds = 3;

const removeBuild = await buildApp();
const standIn = await startStandIn();
const browser = await chromium.launch({ executablePath: chromiumPath() });
const median = (values: number[]) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? 0;

const bytes: number[] = [];
const paint: number[] = [];
const signIn: number[] = [];
const tap: number[] = [];
const dropped: number[] = [];

for (let round = 0; round < rounds; round++) {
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
  // With the pictures of the sign-in page, and the code of the next ones not yet.
  await sleep(1500);
  await page.waitFor(() => 'seen' in window);
  const start = await page.evaluate(() => ({
    paint: performance.getEntriesByName('first-contentful-paint')[0]?.startTime ?? 0,
    seen: (window as unknown as { seen: number }).seen,
    bytes: [...performance.getEntriesByType('navigation'), ...performance.getEntriesByType('resource')].map(
      (entry) => (entry as PerformanceResourceTiming).transferSize,
    ),
  }));
  paint.push(start.paint);
  signIn.push(start.seen);
  bytes.push(start.bytes.reduce((sum, size) => sum + size) / 1024);
  await sleep(1500);

  await page.evaluate(() => {
    addEventListener(
      'click',
      (event) => {
        // The first frame with the next page in it, and the one that shows it.
        const seen = () =>
          document.querySelector('[data-route="/common/web"]')
            ? requestAnimationFrame(() =>
                Object.assign(window, { opened: performance.now() - event.timeStamp }),
              )
            : requestAnimationFrame(seen);
        requestAnimationFrame(seen);
      },
      { once: true },
    );
  });
  const { late } = await page.frames(async () => {
    await page.tap('[data-route="/login"] a');
    await sleep(1000);
    await page.tap('[aria-label="返回"]');
    await sleep(1000);
  });
  dropped.push(late);
  tap.push(await page.evaluate(() => (window as unknown as { opened: number }).opened));
  await page.close();
}

const starts: Awaited<ReturnType<typeof startSignedIn>>[] = [];
const lists: Awaited<ReturnType<typeof scrollCards>>[] = [];
const chats: Awaited<ReturnType<typeof scrollChat>>[] = [];
for (let round = 0; round < longRounds; round++) {
  starts.push(await startSignedIn(browser, standIn, slowdown));
  lists.push(await scrollCards(browser, standIn, slowdown));
  chats.push(await scrollChat(browser, standIn, slowdown));
}

console.table({
  'KiB until the sign-in page': { median: Math.round(median(bytes)), limit: 200 },
  'ms to the first paint': { median: Math.round(median(paint)), limit: 625 },
  'ms to the sign-in page': { median: Math.round(median(signIn)) },
  'ms from a tap to the next page': { median: Math.round(median(tap)), limit: 100 },
  'frames dropped in a push and a pop': { median: median(dropped) },
  'ms until a signed-in resident sees the assistant': {
    median: Math.round(median(starts.map(({ ready }) => ready))),
    limit: 800,
  },
  'ms of them without an answer to a tap': {
    median: Math.round(median(starts.map(({ blocked }) => blocked))),
    limit: 250,
  },
  '% of frames late in a list of 2,000 cards': {
    median: Math.round(median(lists.map(({ calm }) => calm))),
    limit: 2,
  },
  '% of frames late when that is flung': {
    median: Math.round(median(lists.map(({ flung }) => flung))),
    limit: 10,
  },
  '% of frames late in a chat of 1,000': {
    median: Math.round(median(chats.map(({ calm }) => calm))),
    limit: 2,
  },
  '% of frames late when the chat is flung': {
    median: Math.round(median(chats.map(({ flung }) => flung))),
    limit: 10,
  },
});
await browser.close();
await standIn.close();
await removeBuild();
