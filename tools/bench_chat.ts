import type { Browser } from 'playwright-core';
import { answers } from '../server/seeds/answers.ts';
import type { StandIn } from '../server/stand_in.ts';

const phone = '13800138000';
const messages = 1000;
/** Milliseconds between two frames. */
const late = 25;

/** Shares of late frames, in percent, while a resident scrolls back through a long chat. */
export async function scrollChat(browser: Browser, standIn: StandIn, slowdown: number) {
  const resident = standIn.world.byPhone(phone);
  if (!resident) throw new Error(`nobody has the phone ${phone}`);
  const data = Array.from({ length: messages }, (_, i) => ({
    id: i + 1,
    sendId: i % 2 ? 'ai' : resident.id,
    content: i % 2 ? answers[(i >> 1) % answers.length]?.text : `第 ${i / 2 + 1} 个问题`,
  }));
  standIn.control.next('im/message/private/ai/history', { envelope: { code: 200, data } });

  const context = await browser.newContext({
    viewport: { width: 375, height: 812 },
    hasTouch: true,
    isMobile: true,
  });
  const stored = {
    main_agreement: 'true',
    location_purpose_consent_v2: 'true',
    pet_manager_home_guide_completed_v1: 'true',
    auth_token: standIn.world.signIn(resident),
    auth_user_info: `{"ownerId":${resident.id},"nickName":"${resident.nickName}","phone":"${phone}"}`,
    [`diderar_prefs_profile_pending_${resident.id}`]: 'false',
  };
  await context.addInitScript((values) => Object.assign(localStorage, values), stored);
  const page = await context.newPage();
  await page.goto(standIn.url);
  await page.locator('[data-route="/main/tab"]').waitFor();
  await page.evaluate(`void nav.push('/pet-manager/chat', { load_history: true, conversationId: 'long' })`);
  await page.getByText('第 500 个问题').waitFor();
  await page.waitForTimeout(1500);
  const cdp = await context.newCDPSession(page);
  await cdp.send('Emulation.setCPUThrottlingRate', { rate: slowdown });

  const lateFrames = async (speed: number, seconds: number) => {
    await page.evaluate(() => {
      const times: number[] = [];
      const frame = (time: number) => {
        times.push(time);
        requestAnimationFrame(frame);
      };
      requestAnimationFrame(frame);
      Object.assign(window, { frameTimes: times });
    });
    const yDistance = speed * seconds;
    // Fingers don't scroll a browser without a screen; a wheel does, outside of the page's own thread just the same.
    const wheel = { x: 180, y: 300, gestureSourceType: 'mouse' } as const;
    await cdp.send('Input.synthesizeScrollGesture', { ...wheel, yDistance, speed });
    const times = await page.evaluate(() => (window as unknown as { frameTimes: number[] }).frameTimes);
    const gaps = times.slice(1).map((time, i) => time - (times[i] as number));
    return (100 * gaps.filter((gap) => gap > late).length) / gaps.length;
  };
  const calm = await lateFrames(800, 4);
  const flung = await lateFrames(8000, 4);
  await context.close();
  return { calm, flung };
}
