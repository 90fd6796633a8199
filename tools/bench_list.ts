import type { Browser } from 'playwright-core';
import type { StandIn } from '../server/stand_in.ts';
import { lateFrames, openSignedIn } from './bench_page.ts';

/** Shares of late frames, in percent, while a resident scrolls down 2,000 cards. */
export async function scrollCards(browser: Browser, standIn: StandIn, slowdown: number) {
  const { page, cdp } = await openSignedIn(browser, standIn);
  await page.goto(standIn.url);
  await page.locator('[data-route="/main/tab"]').waitFor();
  await page.evaluate(`void nav.push('/kit')`);
  const section = page.locator('section').filter({ has: page.getByRole('heading', { name: '分页列表' }) });
  await section.getByText('全部载入').tap();
  await page.getByText('2000 张').waitFor();
  // As on a page of its own, without the other components around it.
  await section.evaluate((shown) => {
    for (const other of shown.parentElement?.querySelectorAll<HTMLElement>(':scope > section') ?? [])
      if (other !== shown) other.style.display = 'none';
  });
  await page.waitForTimeout(1500);
  await cdp.send('Emulation.setCPUThrottlingRate', { rate: slowdown });
  const calm = await lateFrames(page, cdp, -800, 4);
  const flung = await lateFrames(page, cdp, -6000, 4);
  await page.context().close();
  return { calm, flung };
}
