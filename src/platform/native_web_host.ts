import { registerPlugin } from '@capacitor/core';
import { settings } from '@/settings';
import { afterPaint, withTimeout } from './clock';
import type { TrustedSite, WebDevice, WebHost, WebPage, WebPageEvents } from './web_host';

interface Named {
  page: string;
}

interface Events {
  started: Named & { address?: string };
  finished: Named & { address: string; title?: string };
  failed: Named;
  /** The page wants to open an address on which the app has to decide. It hasn't gone there. */
  leaves: Named & { address: string; isInFrame: boolean };
  message: Named & { text: string; origin: string };
  /** A site wants to use devices of the phone; it waits for `answer`. */
  wants: { question: string; site: string; devices: WebDevice[] };
}

/** The native plugin, see `plugins/phone`. */
interface Plugin {
  /** The page sends `leaves` for addresses on `askedHosts` (separated by commas) and for all that aren't HTTP. */
  open(options: Named & { askedHosts: string; trustedOrigin?: string; channel?: string }): Promise<void>;
  place(options: Named & { x: number; y: number; width: number; height: number }): Promise<void>;
  show(options: Named & { isShown: boolean }): Promise<void>;
  /** A screenshot of the page, as base64. */
  picture(options: Named): Promise<{ jpeg: string }>;
  visit(options: Named & { address: string; headers: Record<string, string> }): Promise<void>;
  reload(options: Named): Promise<void>;
  /** `answer` is the script's value. If the script failed, it is missing, or the call rejects. */
  run(options: Named & { script: string }): Promise<{ answer?: { value?: unknown } | null }>;
  goBack(options: Named): Promise<{ value: boolean }>;
  forget(options: Named & { origin: string }): Promise<void>;
  answer(options: { question: string; isAllowed: boolean }): Promise<void>;
  close(options: Named): Promise<void>;
  addListener<Event extends keyof Events>(
    event: Event,
    listener: (said: Events[Event]) => void,
  ): Promise<{ remove(): Promise<void> }>;
}

const plugin = registerPlugin<Plugin>('WebPage');

let lastPage = 0;
const openPages: string[] = [];

/**
 * Shows each web page in a web view of its own, which the phone lays over the app's, in the place of `box`. While the
 * app shows something else there, the web view is hidden, and `box` has a screenshot of the page as its background.
 */
export class NativeWebHost implements WebHost {
  open(box: HTMLElement, _name: string, events: WebPageEvents, trusted?: TrustedSite): WebPage {
    const page = `${++lastPage}`;
    openPages.push(page);
    const { origin: trustedOrigin, channel } = trusted ?? {};
    plugin.open({ page, askedHosts: settings.mapHosts.join(), trustedOrigin, channel });

    const mine =
      <Said extends Named>(react: (said: Said) => void) =>
      (said: Said) =>
        said.page === page && react(said);
    const visit = (address: string, headers: Record<string, string> = {}) =>
      plugin.visit({ page, address, headers });
    const listening = [
      plugin.addListener(
        'started',
        mine(({ address = '' }) => events.started(address)),
      ),
      plugin.addListener(
        'finished',
        mine(({ address, title = '' }) => events.finished(address, title)),
      ),
      plugin.addListener('failed', mine(events.failed)),
      plugin.addListener(
        'message',
        mine(({ text, origin }) => events.message(text, origin)),
      ),
      plugin.addListener(
        'leaves',
        mine(({ address, isInFrame }) => {
          if (events.mayLoad(address, isInFrame) && !isInFrame) visit(address);
        }),
      ),
      plugin.addListener('wants', async ({ question, site, devices }) => {
        if (openPages.at(-1) !== page) return;
        const isAllowed = await events.mayUse(new URL(site).origin, devices).catch(() => false);
        plugin.answer({ question, isAllowed });
      }),
    ];

    let isClosed = false;
    let isShown = false;
    let isCovered = false;
    /** False while the page slides in or is being swiped away. */
    let isInPlace = false;
    const leavePicture = async () => {
      const { jpeg } = await plugin.picture({ page });
      box.style.background = `url(data:image/jpeg;base64,${jpeg}) 0 0 / 100%`;
      await new Promise<void>((resolve) => afterPaint(resolve));
    };
    const update = async () => {
      const mayShow = isInPlace && !isCovered;
      if (mayShow === isShown) return;
      isShown = mayShow;
      if (!mayShow) await leavePicture().catch(() => undefined);
      // `isShown` may have changed during the wait.
      if (!isClosed) plugin.show({ page, isShown });
    };
    let placed = '';
    /** Moves the web view to the box, in every frame until the box stands still. */
    const place = () => {
      const { x, y, width, height } = box.getBoundingClientRect();
      const now = `${x} ${y} ${width} ${height}`;
      if (now === placed || isClosed) return;
      placed = now;
      plugin.place({ page, x, y, width, height });
      requestAnimationFrame(place);
    };
    const size = new ResizeObserver(place);
    const sight = new IntersectionObserver(
      ([seen]) => {
        isInPlace = (seen?.intersectionRatio ?? 0) >= 0.99;
        if (isInPlace) place();
        update();
      },
      { threshold: 0.99 },
    );
    size.observe(box);
    sight.observe(box);

    return {
      load: visit,
      reload: () => plugin.reload({ page }),
      async run(script, origin) {
        // The document checks its own origin, because another one may have loaded by now. Nothing may be called before
        // that check: another site's function could read the script that calls it, with the sign-in in it.
        const { answer } = await plugin.run({
          page,
          script: `location.origin === ${JSON.stringify(origin)} ? { value: ${script} } : null`,
        });
        if (!answer) throw new Error('another site is open, or the script failed');
        return answer.value;
      },
      goBack: async () => (await plugin.goBack({ page })).value,
      forget: (origin) => withTimeout(5000, plugin.forget({ page, origin })),
      cover(covered) {
        isCovered = covered;
        update();
      },
      async close() {
        isClosed = true;
        size.disconnect();
        sight.disconnect();
        openPages.splice(openPages.indexOf(page), 1);
        for (const listener of listening) listener.then(({ remove }) => remove());
        // A screenshot takes the place of the web view while the app's page slides out.
        if (isShown) await leavePicture().catch(() => undefined);
        plugin.close({ page });
      },
    };
  }
}
