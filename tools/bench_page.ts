import { setTimeout as sleep } from 'node:timers/promises';
import type { Browser, CDPSession } from 'playwright-core';
import type { StandIn } from '../server/stand_in.ts';
import { firstSteps, signInOnPhone } from './phone_storage.ts';

declare global {
  /** The app's navigator. It is only global in builds for the stand-in server. */
  var nav: { push(page: string, args?: object | string): unknown };
}

export const phone = '13800138000';
/** A frame is late when it comes more than so many milliseconds after the last one. */
const late = 25;

/** Counts the frames after the first one, and the late ones among them. `times` are those of all frames. */
export function countFrames(times: number[]) {
  const gaps = times.slice(1).map((time, i) => time - (times[i] as number));
  return { all: gaps.length, late: gaps.filter((gap) => gap > late).length };
}

const call = (run: (value: never) => unknown, value: unknown) => `(${run})(${JSON.stringify(value)})`;

/**
 * A page controlled through the DevTools protocol alone. Playwright's own pages record the origin of every request and
 * promise, which makes the app take half as long again to start.
 */
export class BenchPage {
  #last = 0;
  readonly #cdp: CDPSession;
  readonly #targetId: string;
  readonly #sessionId: string;

  private constructor(cdp: CDPSession, targetId: string, sessionId: string) {
    this.#cdp = cdp;
    this.#targetId = targetId;
    this.#sessionId = sessionId;
  }

  static async open(browser: Browser, stored: Record<string, string> = { main_agreement: 'true' }) {
    const cdp = await browser.newBrowserCDPSession();
    const { browserContextId } = await cdp.send('Target.createBrowserContext');
    const { targetId } = await cdp.send('Target.createTarget', {
      url: 'about:blank',
      browserContextId,
      width: 375,
      height: 812,
    });
    const { sessionId } = await cdp.send('Target.attachToTarget', { targetId });
    const page = new BenchPage(cdp, targetId, sessionId);
    const screen = { width: 375, height: 812, deviceScaleFactor: 1, mobile: true };
    await page.send('Emulation.setDeviceMetricsOverride', screen);
    await page.send('Emulation.setTouchEmulationEnabled', { enabled: true });
    await page.send('Page.enable');
    await page.send('Emulation.setFocusEmulationEnabled', { enabled: true });
    await page.atStart(
      (values) => {
        if (location.protocol === 'http:') Object.assign(localStorage, values);
      },
      { ...firstSteps, ...stored },
    );
    return page;
  }

  /** Opens a page for a resident who is already signed in. */
  static async openSignedIn(browser: Browser, { world }: StandIn) {
    const page = await BenchPage.open(browser, signInOnPhone(world, phone));
    return { resident: world.byPhone(phone), page };
  }

  /** A command of Chromium's DevTools protocol. */
  send<Reply>(method: string, params: object = {}): Promise<Reply> {
    const id = ++this.#last;
    return new Promise((resolve, reject) => {
      const hear = (event: { sessionId: string; message: string }) => {
        const reply = JSON.parse(event.message);
        if (event.sessionId !== this.#sessionId || reply.id !== id) return;
        this.#cdp.off('Target.receivedMessageFromTarget', hear);
        if (reply.error) reject(new Error(`${method}: ${reply.error.message}`));
        else resolve(reply.result);
      };
      this.#cdp.on('Target.receivedMessageFromTarget', hear);
      const message = JSON.stringify({ id, method, params });
      this.#cdp.send('Target.sendMessageToTarget', { sessionId: this.#sessionId, message }).catch(reject);
    });
  }

  slowDown(rate: number) {
    return this.send('Emulation.setCPUThrottlingRate', { rate });
  }

  /** Runs something in each document before its own scripts. */
  atStart<Value>(run: (value: Value) => void, value?: Value) {
    return this.send('Page.addScriptToEvaluateOnNewDocument', { source: call(run, value) });
  }

  goto(url: string) {
    return this.send('Page.navigate', { url });
  }

  /** Opens the app and waits until the main tabs have settled and another page can be opened. */
  async openTabs({ url }: StandIn) {
    await this.goto(url);
    await this.waitFor(() => document.querySelector('[data-route="/main/tab"]') !== null);
    await sleep(1000);
  }

  async evaluate<Result, Value>(run: (value: Value) => Result, value?: Value) {
    type Reply = { result: { value: Awaited<Result> }; exceptionDetails?: object };
    const asked = { expression: call(run, value), awaitPromise: true, returnByValue: true };
    const { result, exceptionDetails } = await this.send<Reply>('Runtime.evaluate', asked);
    if (exceptionDetails) throw new Error(JSON.stringify(exceptionDetails));
    return result.value;
  }

  async waitFor<Value>(isSo: (value: Value) => boolean | undefined, value?: Value) {
    const end = Date.now() + 60_000;
    while (!(await this.evaluate(isSo, value))) {
      if (Date.now() > end) throw new Error(`still not so: ${call(isSo, value)}`);
      await sleep(50);
    }
  }

  async waitForText(text: string) {
    await this.waitFor((searched) => document.body?.textContent?.includes(searched), text);
  }

  async tap(selector: string) {
    const at = await this.evaluate((wanted) => {
      const box = document.querySelector(wanted)?.getBoundingClientRect();
      return box && { x: box.x + box.width / 2, y: box.y + box.height / 2 };
    }, selector);
    if (!at) throw new Error(`nothing to tap: ${selector}`);
    await this.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [at] });
    await this.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  }

  async close() {
    await this.#cdp.send('Target.closeTarget', { targetId: this.#targetId });
    await this.#cdp.detach();
  }

  /** Counts all frames, and the late ones, until `run` resolves. */
  async frames(run: () => Promise<unknown>) {
    await this.evaluate(() => {
      const times: number[] = [];
      const frame = (time: number) => {
        times.push(time);
        requestAnimationFrame(frame);
      };
      requestAnimationFrame(frame);
      Object.assign(window, { frameTimes: times });
    });
    await run();
    const times = await this.evaluate(() => (window as unknown as { frameTimes: number[] }).frameTimes);
    return countFrames(times);
  }

  /** The share of late frames, in percent, while the page scrolls for `seconds` at `speed` pixels a second. */
  async lateFrames(speed: number, seconds: number) {
    const yDistance = speed * seconds;
    // Touches don't scroll headless Chromium. A wheel does, and it also scrolls outside the page's main thread.
    const wheel = { x: 180, y: 300, gestureSourceType: 'mouse' };
    const { all, late } = await this.frames(() =>
      this.send('Input.synthesizeScrollGesture', { ...wheel, yDistance, speed: Math.abs(speed) }),
    );
    return (100 * late) / all;
  }

  /** The same for three flings of 4,000 pixels, with pauses of three seconds between them. */
  async lateFlings(speed: number) {
    const shares: number[] = [];
    for (let fling = 0; fling < 3; fling++) {
      await sleep(3000);
      shares.push(await this.lateFrames(speed, 4000 / Math.abs(speed)));
    }
    return shares.reduce((sum, share) => sum + share) / shares.length;
  }
}
