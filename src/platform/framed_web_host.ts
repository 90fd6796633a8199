import { withTimeout } from './clock';
import type { TrustedSite, WebHost, WebPage, WebPageEvents } from './web_host';

/** Everything that a web page needs, except the right to replace the app in the browser's window. */
const rights =
  'allow-scripts allow-forms allow-modals allow-popups allow-popups-to-escape-sandbox allow-downloads';

/** A page may use its own cookies and storage, unless it has the app's origin: it could then reach into the app. */
const sandboxFor = (address: string) =>
  new URL(address).origin === location.origin ? rights : `${rights} allow-same-origin`;

/** Messages from pages with the script `server/merchant_web/host.js`, which phones' web views don't need. */
interface PageMessage {
  loaded?: { title: string };
  leaves?: string;
  channel?: string;
  ran?: number;
  value?: unknown;
  failure?: string;
}

/**
 * Shows web pages in an iframe, for browsers. The app can't reach into another site's frame, so `run` and messages only
 * work with pages that have the script `host.js`; all others are just shown.
 */
export class FramedWebHost implements WebHost {
  open(box: HTMLElement, name: string, events: WebPageEvents, trusted?: TrustedSite): WebPage {
    const running = new Map<
      unknown,
      { origin: string; resolve(value: unknown): void; reject(reason: unknown): void }
    >();
    let lastRun = 0;
    let frame: HTMLIFrameElement | undefined;
    /** Origin of the loaded document; empty until it has reported itself. */
    let shown = '';
    /** Set while `forget` runs: called when the page that it opens has loaded. */
    let greeted: (() => void) | undefined;

    /** Any page may send any message. Only `origin` can be trusted: it comes from the browser. */
    const hear = ({ source, origin, data }: MessageEvent<unknown>) => {
      if (!frame || source !== frame.contentWindow) return;
      const { loaded, leaves, channel, ran, value, failure }: PageMessage = Object(data);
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
        // The browser delivers the message only if the frame still shows that origin.
        frame?.contentWindow?.postMessage({ ran, script }, origin);
        return withTimeout(10_000, answer).finally(() => running.delete(ran));
      },
      goBack: async () => false,
      /** Opens the site's page "/empty", whose `Clear-Site-Data` header makes the browser delete the site's storage. */
      async forget(origin: string) {
        try {
          const isThere = new Promise<void>((resolve) => {
            greeted = resolve;
          });
          show(`${origin}/empty`);
          await withTimeout(5000, isThere);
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
