import { setTimeout as sleep } from 'node:timers/promises';
import type { Browser } from 'playwright-core';
import type { StandIn } from '../server/stand_in.ts';
import { BenchPage } from './bench_page.ts';

/** Shares of late frames, in percent, while a resident scrolls down 2,000 cards. */
export async function scrollCards(browser: Browser, standIn: StandIn, slowdown: number) {
  const { page } = await BenchPage.openSignedIn(browser, standIn);
  await page.openTabs(standIn);
  await page.evaluate(() => void nav.push('/kit'));
  await page.waitForText('全部载入');
  await page.evaluate(() => {
    const sections = [...document.querySelectorAll<HTMLElement>('[data-route="/kit"] section')];
    // Hides the other components, as if the list had a page of its own.
    for (const section of sections)
      if (!section.querySelector('h2')?.textContent?.includes('分页列表')) section.style.display = 'none';
    const buttons = [...document.querySelectorAll('button')];
    buttons.find(({ textContent }) => textContent === '全部载入')?.click();
  });
  await page.waitForText('2000 张');
  await sleep(8000);
  await page.slowDown(slowdown);
  const calm = await page.lateFrames(-800, 4);
  const flung = await page.lateFlings(-6000);
  const rushed = await page.lateFrames(-6000, 4);
  await page.close();
  return { calm, flung, rushed };
}
