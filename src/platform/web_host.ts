import { Capacitor } from '@capacitor/core';
import { FramedWebHost } from './framed_web_host';
import { NativeWebHost } from './native_web_host';

export type WebDevice = 'camera' | 'microphone' | 'location';

/** Callbacks of a web page: what the app has to know about it, and what it has to decide. */
export interface WebPageEvents {
  /**
   * A main document begins to load. `address` may be empty at first: this is then called again, when the document has
   * replaced the previous one.
   */
  started(address: string): void;
  /**
   * The main document has loaded. `address` may be only its origin, or empty: a browser doesn't tell more. Android also
   * calls this, with an empty one, when a link was given up and the document stays.
   */
  finished(address: string, title: string): void;
  /** The main document could not be loaded. */
  failed(): void;
  /**
   * Returns whether the main document, or a frame in it, may open `address` itself. Not called for every address:
   * phones only ask for map links and for what isn't HTTP.
   */
  mayLoad(address: string, isInFrame: boolean): boolean;
  /** The main document has posted a text. `origin` can be trusted: it doesn't come from the page itself. */
  message(text: string, origin: string): void;
  /** Resolves with whether a site may use devices of the phone. Only phones ask this. */
  mayUse(origin: string, devices: WebDevice[]): Promise<boolean>;
}

/** A web page inside the app. On phones it has its own web view: in the app's, it could call the native plugins. */
export interface WebPage {
  /** `headers` are only sent to the site of this address, not to others that it redirects to. */
  load(address: string, headers: Record<string, string>): void;
  reload(): void;
  /** Runs a script in the main document and resolves with its value. Rejects if another origin has loaded by now. */
  run(script: string, origin: string): Promise<unknown>;
  /** Goes back one page in the web page's history. Resolves with false if there is none. */
  goBack(): Promise<boolean>;
  /**
   * Deletes what sites have stored: cookies, storage, cache. Fails unless all of it is gone. Phones delete it for all
   * sites, browsers only for this one.
   */
  forget(origin: string): Promise<void>;
  /** Call this with true while the app shows something over the page: on phones, the page's web view would hide it. */
  cover(isCovered: boolean): void;
  close(): void;
}

/**
 * A site that can post messages to the app, through an object that its pages find under the name `channel`. In a
 * browser it is also the only one that may use camera, microphone and position.
 */
export interface TrustedSite {
  origin: string;
  channel: string;
}

export interface WebHost {
  /** Shows a web page in `box`; `name` is for screen readers. */
  open(box: HTMLElement, name: string, events: WebPageEvents, trusted?: TrustedSite): WebPage;
}

export const webHost: WebHost = Capacitor.isPluginAvailable('WebPage')
  ? new NativeWebHost()
  : new FramedWebHost();
