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
  forget(options: Named): Promise<void>;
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

    const on = <Event extends Exclude<keyof Events, 'wants'>>(
      event: Event,
      react: (said: Events[Event]) => void,
    ) =>
      plugin.addListener(event, (said) => {
        if (said.page === page) react(said);
      });
    const visit = (address: string, headers: Record<string, string> = {}) =>
      plugin.visit({ page, address, headers });
    const listening = [
      on('started', ({ address = '' }) => events.started(address)),
      on('finished', ({ address, title = '' }) => events.finished(address, title)),
      on('failed', () => events.failed()),
      on('message', ({ text, origin }) => events.message(text, origin)),
      on('leaves', ({ address, isInFrame }) => {
        if (events.mayLoad(address, isInFrame) && !isInFrame) visit(address);
      }),
      plugin.addListener('wants', async ({ question, site, devices }) => {
        if (openPages.at(-1) !== page) return;
        const isAllowed = await events.mayUse(new URL(site).origin, devices).catch(() => false);
        plugin.answer({ question, isAllowed });
      }),
    ];
    const view = new WebView(page, box);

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
      forget: () => withTimeout(5000, plugin.forget({ page })),
      cover: (isCovered) => view.cover(isCovered),
      close() {
        openPages.splice(openPages.indexOf(page), 1);
        for (const listener of listening) listener.then(({ remove }) => remove());
        view.close();
      },
    };
  }
}

/** Where a page's web view is, and whether it is shown. */
class WebView {
  #isClosed = false;
  #isShown = false;
  #isCovered = false;
  /** False while the page slides in or is being swiped away. */
  #isInPlace = false;
  /** The position and size that the web view was given last. */
  #placed = '';
  readonly #size = new ResizeObserver(() => this.#place());
  readonly #sight = new IntersectionObserver(
    ([seen]) => {
      this.#isInPlace = (seen?.intersectionRatio ?? 0) >= 0.99;
      if (this.#isInPlace) this.#place();
      this.#update();
    },
    { threshold: 0.99 },
  );

  constructor(
    private readonly page: string,
    private readonly box: HTMLElement,
  ) {
    this.#size.observe(box);
    this.#sight.observe(box);
  }

  cover(isCovered: boolean) {
    this.#isCovered = isCovered;
    this.#update();
  }

  async close() {
    this.#isClosed = true;
    this.#size.disconnect();
    this.#sight.disconnect();
    // A screenshot takes the place of the web view while the app's page slides out.
    if (this.#isShown) await this.#leavePicture();
    plugin.close({ page: this.page });
  }

  /**
   * Moves the web view to the box, in every frame until the box has stood still for a few: on a busy phone, two frames
   * of a moving box may show the same place.
   */
  #place(stillFrames = 0) {
    if (this.#isClosed) return;
    const { x, y, width, height } = this.box.getBoundingClientRect();
    const place = `${x} ${y} ${width} ${height}`;
    const isStill = place === this.#placed;
    if (!isStill) plugin.place({ page: this.page, x, y, width, height });
    this.#placed = place;
    if (stillFrames < 3) requestAnimationFrame(() => this.#place(isStill ? stillFrames + 1 : 0));
  }

  async #update() {
    const mayShow = this.#isInPlace && !this.#isCovered;
    if (mayShow === this.#isShown) return;
    this.#isShown = mayShow;
    if (!mayShow) await this.#leavePicture();
    // `#isShown` may have changed during the wait.
    if (!this.#isClosed) plugin.show({ page: this.page, isShown: this.#isShown });
  }

  async #leavePicture() {
    try {
      // Busy pages may only answer much later.
      const { jpeg } = await withTimeout(1000, plugin.picture({ page: this.page }));
      this.box.style.background = `url(data:image/jpeg;base64,${jpeg}) 0 0 / 100%`;
      await new Promise<void>((resolve) => afterPaint(resolve));
    } catch {
      // Without a screenshot, the box stays empty until the web view is shown again.
    }
  }
}
