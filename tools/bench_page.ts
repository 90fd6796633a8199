import type { Browser, CDPSession, Page } from 'playwright-core';
import type { StandIn } from '../server/stand_in.ts';

const phone = '13800138000';
/** Milliseconds between two frames. */
const late = 25;

/** An empty page on the phone of somebody who has signed in before. */
export async function openSignedIn(browser: Browser, standIn: StandIn) {
  const resident = standIn.world.byPhone(phone);
  if (!resident) throw new Error(`nobody has the phone ${phone}`);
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
  return { resident, page, cdp: await context.newCDPSession(page) };
}

/** The share of late frames, in percent, while something scrolls for some seconds at so many pixels a second. */
export async function lateFrames(page: Page, cdp: CDPSession, speed: number, seconds: number) {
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
  await cdp.send('Input.synthesizeScrollGesture', { ...wheel, yDistance, speed: Math.abs(speed) });
  const times = await page.evaluate(() => (window as unknown as { frameTimes: number[] }).frameTimes);
  const gaps = times.slice(1).map((time, i) => time - (times[i] as number));
  return (100 * gaps.filter((gap) => gap > late).length) / gaps.length;
}
