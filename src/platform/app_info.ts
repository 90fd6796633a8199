import { settings } from '@/settings';
import { isNative } from './native';

export interface AppInfo {
  /** "1.2.0" */
  version: string;
  /** The build number, as text. */
  build: string;
}

export async function readAppInfo(): Promise<AppInfo> {
  if (!isNative()) return { version: settings.appVersion, build: settings.appBuild };
  const { App } = await import('@capacitor/app');
  return App.getInfo();
}

/** Asks the phone to close the app. Browsers and iPhones don't let an app do that: there, nothing happens. */
export async function exitApp() {
  if (isNative()) await (await import('@capacitor/app')).App.exitApp().catch(() => undefined);
}

/** Opens an address in another app, or in a new tab of the browser. Resolves with whether that worked; never rejects. */
export async function openOutside(address: string): Promise<boolean> {
  try {
    if (isNative()) {
      const { AppLauncher } = await import('@capacitor/app-launcher');
      // Older iPhones refuse addresses with Chinese characters, such as those of files. This encodes them.
      return (await AppLauncher.openUrl({ url: new URL(address).href })).completed;
    }
    const tab = window.open(address, '_blank');
    if (tab) tab.opener = null;
    return tab !== null;
  } catch {
    return false;
  }
}
