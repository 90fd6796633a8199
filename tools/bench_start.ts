import { setTimeout as sleep } from 'node:timers/promises';
import type { Browser } from 'playwright-core';
import type { StandIn } from '../server/stand_in.ts';
import { BenchPage } from './bench_page.ts';

/** Residents don't notice a delay of so many milliseconds. Only what a task takes beyond it counts as blocked. */
const unnoticed = 50;

/** Milliseconds until a signed-in resident sees the assistant, and for how many of them the app answers no tap. */
export async function startSignedIn(browser: Browser, standIn: StandIn, slowdown: number) {
  const { page } = await BenchPage.openSignedIn(browser, standIn);
  await page.slowDown(slowdown);
  await page.atStart(() => {
    const tasks: PerformanceEntry[] = [];
    new PerformanceObserver((list) => tasks.push(...list.getEntries())).observe({ type: 'longtask' });
    const look = () => {
      const assistant = document.querySelector('[data-route="/main/tab"] [class*="character"]');
      const seen = () => Object.assign(window, { start: { at: performance.now(), tasks } });
      requestAnimationFrame(assistant ? seen : look);
    };
    requestAnimationFrame(look);
  });
  await page.goto(standIn.url);
  // The results are read after the start, so that reading doesn't slow it down. Long tasks are reported late, too.
  await sleep(4000);
  await page.waitFor(() => 'start' in window);
  const start = await page.evaluate(() => {
    const { at, tasks } = (window as unknown as { start: { at: number; tasks: PerformanceEntry[] } }).start;
    return { at, tasks: tasks.filter(({ startTime }) => startTime < at).map(({ duration }) => duration) };
  });
  await page.close();
  return { ready: start.at, blocked: start.tasks.reduce((sum, duration) => sum + duration - unnoticed, 0) };
}
