import { within } from './clock';
import type { TrustedSite, WebHost, WebPage, WebPageEvents } from './web_host';

/** All that a web page needs, but not the window: it must not take the app's place. */
const rights =
  'allow-scripts allow-forms allow-modals allow-popups allow-popups-to-escape-sandbox allow-downloads';

/** A page from the app's own address could reach into the app; any other may keep its own cookies and storage. */
const sandboxFor = (address: string) =>
  new URL(address).origin === location.origin ? rights : `${rights} allow-same-origin`;

/** What pages say that run `server/merchant_web/host.js`, which does for the app what a phone's web view can do. */
interface Said {
  loaded?: { title: string };
  leaves?: string;
  channel?: string;
  ran?: number;
  value?: unknown;
  failure?: string;
}

/**
 * Web pages in a frame. The browser lets nobody look into a frame of another site, so scripts only run where the page
 * itself takes part; all others are shown, and no more.
 */
export class FramedWebHost implements WebHost {
  open(box: HTMLElement, name: string, events: WebPageEvents, trusted?: TrustedSite): WebPage {
    const running = new Map<
      unknown,
      { origin: string; resolve(value: unknown): void; reject(reason: unknown): void }
    >();
    let lastRun = 0;
    let frame: HTMLIFrameElement | undefined;
    /** Of the document that is there by now, where it says so. */
    let shown = '';
    /** While the session is wiped: told that the page for it is there. */
    let greeted: (() => void) | undefined;

    /** Any page may say anything; only `origin` comes from the browser. */
    const hear = ({ source, origin, data }: MessageEvent<unknown>) => {
      if (!frame || source !== frame.contentWindow) return;
      const { loaded, leaves, channel, ran, value, failure }: Said = Object(data);
      if (loaded) {
        shown = origin;
        if (greeted) greeted();
        else events.finished(origin, String(loaded.title));
      }
      if (typeof leaves === 'string' && events.mayLoad(leaves, false)) page.load(leaves);
      if (typeof channel === 'string') events.message(channel, origin);
      const waiting = running.get(ran);
      if (waiting?.origin !== origin) return;
      if (failure) waiting.reject(failure);
      else waiting.resolve(value);
    };
    addEventListener('message', hear);

    const show = (address: string, whenLoaded = () => {}) => {
      const next = document.createElement('iframe');
      next.title = name;
      next.setAttribute('sandbox', sandboxFor(address));
      if (trusted) {
        const devices = ['camera', 'microphone', 'geolocation'];
        next.allow = devices.map((device) => `${device} ${trusted.origin}`).join('; ');
      }
      next.onload = whenLoaded;
      next.src = address;
      shown = '';
      frame?.remove();
      frame = next;
      box.append(next);
    };

    const page = {
      load(address: string) {
        events.started(address);
        show(address, () => events.finished('', ''));
      },
      reload() {
        if (frame) page.load(frame.src);
      },
      async run(script: string, origin: string) {
        if (origin !== shown) throw new Error('another site is open');
        const ran = ++lastRun;
        const answer = new Promise<unknown>((resolve, reject) =>
          running.set(ran, { origin, resolve, reject }),
        );
        // The browser delivers it to that origin only.
        frame?.contentWindow?.postMessage({ ran, script }, origin);
        return within(10_000, answer).finally(() => running.delete(ran));
      },
      goBack: async () => false,
      /** The site's server has the browser delete everything that it keeps for this page. */
      async forget(origin: string) {
        try {
          const isThere = new Promise<void>((resolve) => {
            greeted = resolve;
          });
          show(`${origin}/empty`);
          await within(5000, isThere);
          const left = await page.run('localStorage.length + sessionStorage.length', origin);
          if (left !== 0) throw new Error('the site keeps its storage');
        } finally {
          greeted = undefined;
        }
      },
      cover() {},
      close() {
        removeEventListener('message', hear);
        frame?.remove();
      },
    };
    return page;
  }
}
