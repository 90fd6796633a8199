import { setTimeout as sleep } from 'node:timers/promises';
import type { Browser } from 'playwright-core';
import type { StandIn } from '../server/stand_in.ts';
import { countFrames, phone } from './bench_page.ts';
import { firstSteps, signInOnPhone } from './phone_storage.ts';

const swipes = 5;

/**
 * Swipes through the film feed. Returns the share of late frames, in percent, and the milliseconds from the end of each
 * swipe until the next film plays. Films need workers, which a `BenchPage` doesn't get, so this uses a Playwright page.
 */
export async function swipeFilms(browser: Browser, standIn: StandIn, slowdown: number) {
  const size = { width: 375, height: 812 };
  const context = await browser.newContext({ viewport: size, hasTouch: true, isMobile: true });
  const stored = { ...firstSteps, ...signInOnPhone(standIn.world, phone) };
  await context.addInitScript((values) => Object.assign(localStorage, values), stored);
  const page = await context.newPage();
  const cdp = await context.newCDPSession(page);
  await page.goto(standIn.url);
  await page.locator('[data-route="/main/tab"]').waitFor();
  await sleep(1000);
  await page.evaluate(() => void nav.push('/square/home', { currentIndex: 0 }));
  await page.waitForFunction(() =>
    [...document.querySelectorAll('video')].some((film) => film.currentTime > 1),
  );
  await cdp.send('Emulation.setCPUThrottlingRate', { rate: slowdown });

  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    cdp.send('Input.dispatchTouchEvent', { type, touchPoints });
  const counts: ReturnType<typeof countFrames>[] = [];
  const starts: number[] = [];
  for (let i = 0; i < swipes; i++) {
    const swiped = page.evaluate(followSwipe);
    await touch('touchStart', { x: 180, y: 620 });
    for (let y = 600; y > 300; y -= 25) {
      await touch('touchMove', { x: 180, y });
      await sleep(12);
    }
    await touch('touchEnd');
    const { start, frames } = await swiped;
    starts.push(start);
    counts.push(countFrames(frames));
    // Time to watch the film, and for the next ones to load.
    await sleep(1500);
  }
  await context.close();
  const sum = (of: 'all' | 'late') => counts.reduce((total, count) => total + count[of], 0);
  return { late: (100 * sum('late')) / sum('all'), starts };
}

/** Records the frames of a swipe, until the next film plays and at least a second after the finger has left. */
const followSwipe = () =>
  new Promise<{ start: number; frames: number[] }>((resolve) => {
    const films = () => [...document.querySelectorAll('video')];
    const before = films().find((film) => !film.paused);
    const frames: number[] = [];
    let end = 0;
    let start = 0;
    const frame = (time: number) => {
      frames.push(time);
      const next = films().find((film) => film !== before && !film.paused);
      if (end && !start && next) next.requestVideoFrameCallback((now) => (start ||= now - end));
      if (start && time > end + 1000) resolve({ start, frames });
      else requestAnimationFrame(frame);
    };
    requestAnimationFrame(frame);
    addEventListener('pointerup', ({ timeStamp }) => (end = timeStamp), { capture: true, once: true });
  });
