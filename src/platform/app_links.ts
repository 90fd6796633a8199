import { isNative } from './native';

/** The links with which the phone opens the app. */
export interface AppLinks {
  /** The link that started the app, if one did. iPhones give the last one that was tapped instead. */
  initial(): Promise<string | undefined>;
  /** Links that arrive while the app runs, and the one that started it. */
  listen(listener: (link: string) => void): void;
}

const phone: AppLinks = {
  initial: async () => (await (await import('@capacitor/app')).App.getLaunchUrl())?.url,
  async listen(listener) {
    (await import('@capacitor/app')).App.addListener('appUrlOpen', ({ url }) => listener(url));
  },
};

/** Browsers open links by themselves, so none arrive here. */
const web: AppLinks = { initial: async () => undefined, listen() {} };

export const appLinks: AppLinks = isNative() ? phone : web;
