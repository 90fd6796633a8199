import type { Browser } from 'playwright-core';
import { answers } from '../server/seeds/answers.ts';
import type { StandIn } from '../server/stand_in.ts';
import { lateFrames, openSignedIn } from './bench_page.ts';

const messages = 1000;

/** Shares of late frames, in percent, while a resident scrolls back through a long chat. */
export async function scrollChat(browser: Browser, standIn: StandIn, slowdown: number) {
  const { page, cdp, resident } = await openSignedIn(browser, standIn);
  const data = Array.from({ length: messages }, (_, i) => ({
    id: i + 1,
    sendId: i % 2 ? 'ai' : resident.id,
    content: i % 2 ? answers[(i >> 1) % answers.length]?.text : `第 ${i / 2 + 1} 个问题`,
  }));
  standIn.control.next('im/message/private/ai/history', { envelope: { code: 200, data } });

  await page.goto(standIn.url);
  await page.locator('[data-route="/main/tab"]').waitFor();
  await page.evaluate(`void nav.push('/pet-manager/chat', { load_history: true, conversationId: 'long' })`);
  await page.getByText('第 500 个问题').waitFor();
  await page.waitForTimeout(1500);
  await cdp.send('Emulation.setCPUThrottlingRate', { rate: slowdown });
  const calm = await lateFrames(page, cdp, 800, 4);
  const flung = await lateFrames(page, cdp, 8000, 4);
  await page.context().close();
  return { calm, flung };
}
