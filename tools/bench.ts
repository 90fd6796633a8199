// `npm run bench`: what the start costs, how a change of page feels, and how lists scroll, on a CPU four times slower than this one.
import { type CDPSession, chromium, type Page } from 'playwright-core';
import { startStandIn } from '../server/stand_in.ts';
import buildApp from '../tests/flows/build.ts';
import { scrollChat } from './bench_chat.ts';
import { scrollCards } from './bench_list.ts';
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

async function openPhone(): Promise<{ page: Page; cdp: CDPSession; received: () => number }> {
  const context = await browser.newContext({
    viewport: { width: 375, height: 812 },
    hasTouch: true,
    isMobile: true,
  });
  await context.addInitScript(() => {
    localStorage.setItem('main_agreement', 'true');
    localStorage.setItem('location_purpose_consent_v2', 'true');
  });
  const page = await context.newPage();
  const cdp = await context.newCDPSession(page);
  let bytes = 0;
  await cdp.send('Network.enable');
  cdp.on('Network.loadingFinished', (event) => {
    bytes += event.encodedDataLength;
  });
  await cdp.send('Emulation.setCPUThrottlingRate', { rate: slowdown });
  return { page, cdp, received: () => bytes };
}

/** Counts the frames that came late while `run` goes on. */
async function framesDropped(page: Page, run: () => Promise<void>) {
  await page.evaluate(() => {
    const times: number[] = [];
    const frame = (time: number) => {
      times.push(time);
      requestAnimationFrame(frame);
    };
    requestAnimationFrame(frame);
    Object.assign(window, { frameTimes: times });
  });
  await run();
  return page.evaluate(() => {
    const { frameTimes } = window as unknown as { frameTimes: number[] };
    return frameTimes.slice(1).filter((time, i) => time - (frameTimes[i] as number) > 25).length;
  });
}

const bytes: number[] = [];
const paint: number[] = [];
const signIn: number[] = [];
const tap: number[] = [];
const dropped: number[] = [];

for (let round = 0; round < rounds; round++) {
  const { page, received } = await openPhone();
  await page.goto(standIn.url);
  await page.getByText('欢迎使用').waitFor();
  const times = await page.evaluate(() => ({
    paint: performance.getEntriesByName('first-contentful-paint')[0]?.startTime ?? 0,
    now: performance.now(),
  }));
  paint.push(times.paint);
  signIn.push(times.now);
  // With the pictures of the sign-in page, which are still on their way.
  await page.waitForLoadState('networkidle');
  bytes.push(received() / 1024);
  await page.waitForTimeout(1500);

  const late = await framesDropped(page, async () => {
    const opened = page.evaluate(
      () =>
        new Promise<number>((resolve) => {
          addEventListener('click', (event) => {
            // The first frame with the next page in it, and the one that shows it.
            const seen = () =>
              document.querySelector('[data-route="/common/web"]')
                ? requestAnimationFrame(() => resolve(performance.now() - event.timeStamp))
                : requestAnimationFrame(seen);
            requestAnimationFrame(seen);
          });
        }),
    );
    await page.getByText('《用户协议》').tap();
    tap.push(await opened);
    await page.waitForTimeout(600);
    await page.getByLabel('返回').tap();
    await page.waitForTimeout(600);
  });
  dropped.push(late);
  await page.context().close();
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
