import { Capacitor } from '@capacitor/core';
import { FramedWebHost } from './framed_web_host';
import { NativeWebHost } from './native_web_host';

export type WebDevice = 'camera' | 'microphone' | 'location';

/** What a web page does that the app has to know, or to decide. */
export interface WebPageEvents {
  /** A main document begins to load; its address once it has taken the place of the last one. */
  started(address: string): void;
  /** It has loaded; its address, where the host can tell. */
  finished(address: string, title: string): void;
  /** The main document could not be loaded. */
  failed(): void;
  /** Asked before the main document, or one in a frame of it, goes elsewhere: only with true does it go there itself. */
  mayLoad(address: string, isInFrame: boolean): boolean;
  /** Posted by the main document; `origin` is vouched for by the host, not by the page. */
  message(text: string, origin: string): void;
  /** A site wants to use the phone's devices. */
  mayUse(origin: string, devices: WebDevice[]): Promise<boolean>;
}

/** A web page inside the app. It never runs in the app's own web view, where it could reach the phone through it. */
export interface WebPage {
  /** The headers go to this address only, never on to one that it leads to. */
  load(address: string, headers: Record<string, string>): void;
  reload(): void;
  /** Runs in the main document if it is of that origin by now, and fails otherwise. */
  run(script: string, origin: string): Promise<unknown>;
  /** One page back in its own history; false at its beginning. */
  goBack(): Promise<boolean>;
  /** Deletes what the site has stored: cookies, storage, cache. Fails unless all of it is gone. */
  forget(origin: string): Promise<void>;
  /** Told while something of the app's own lies over the page, which a phone would otherwise draw on top. */
  cover(isCovered: boolean): void;
  close(): void;
}

/** A site that gets the devices without `mayUse`, and can post messages: its pages find an object of that name. */
export interface TrustedSite {
  origin: string;
  channel: string;
}

export interface WebHost {
  /** Shows a page in that box. */
  open(box: HTMLElement, name: string, events: WebPageEvents, trusted?: TrustedSite): WebPage;
}

export const webHost: WebHost = Capacitor.isPluginAvailable('WebPage')
  ? new NativeWebHost()
  : new FramedWebHost();
