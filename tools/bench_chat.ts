import { setTimeout as sleep } from 'node:timers/promises';
import type { Browser } from 'playwright-core';
import { answers } from '../server/seeds/answers.ts';
import type { StandIn } from '../server/stand_in.ts';
import { BenchPage } from './bench_page.ts';

const messages = 1000;

/** Shares of late frames, in percent, while a resident scrolls back through a long chat. */
export async function scrollChat(browser: Browser, standIn: StandIn, slowdown: number) {
  const { page, resident } = await BenchPage.openSignedIn(browser, standIn);
  const data = Array.from({ length: messages }, (_, i) => ({
    id: i + 1,
    sendId: i % 2 ? 'ai' : resident.id,
    content: i % 2 ? answers[(i >> 1) % answers.length]?.text : `第 ${i / 2 + 1} 个问题`,
  }));

  await page.openTabs(standIn);
  standIn.control.next('im/message/private/ai/history', { envelope: { code: 200, data } });
  await page.evaluate(
    () => void nav.push('/pet-manager/chat', { load_history: true, conversationId: 'long' }),
  );
  await page.waitForText('第 500 个问题');
  // Waits until the code of all pages is prefetched, as it is during most of the app's use.
  await sleep(8000);
  await page.slowDown(slowdown);
  const calm = await page.lateFrames(800, 4);
  const flung = await page.lateFlings(8000);
  const rushed = await page.lateFrames(8000, 4);
  await page.close();
  return { calm, flung, rushed };
}
