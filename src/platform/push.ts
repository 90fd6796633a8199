import { Capacitor, type PermissionState, registerPlugin } from '@capacitor/core';
import { askInTurn } from './permissions';

export interface PushRegistration {
  androidKey: string;
  iosKey: string;
  messageSecret: string;
  channel: string;
}

type PushEvent = 'deviceToken' | 'message' | 'notificationReceived' | 'notificationOpened';

/** The push service's SDK on the phone. */
export interface Push {
  checkPermission(): Promise<PermissionState>;
  requestPermission(): Promise<PermissionState>;
  /** Starts the SDK and registers the device. */
  register(registration: PushRegistration): Promise<void>;
  /** The id under which the device gets pushes; empty until the push service has given one. */
  registeredId(): Promise<string>;
  setEnabled(enabled: boolean): Promise<void>;
  /** `text` is the token, or the push as JSON, whose fields differ between Android and iPhones. */
  on(event: PushEvent, listener: (text: string) => void): void;
}

/** The native plugin, see `plugins/phone`. */
interface Plugin {
  checkPermissions(): Promise<{ notifications: PermissionState }>;
  requestPermissions(): Promise<{ notifications: PermissionState }>;
  register(registration: PushRegistration): Promise<void>;
  registeredId(): Promise<{ value?: string }>;
  setEnabled(options: { enabled: boolean }): Promise<void>;
  addListener(event: PushEvent, listener: (event: { text: string }) => void): Promise<unknown>;
}

function phone(): Push {
  const plugin = registerPlugin<Plugin>('Push');
  return {
    checkPermission: async () => (await plugin.checkPermissions()).notifications,
    requestPermission: async () => (await askInTurn(() => plugin.requestPermissions())).notifications,
    register: (registration) => plugin.register(registration),
    registeredId: async () => (await plugin.registeredId()).value?.trim() ?? '',
    setEnabled: (enabled) => plugin.setEnabled({ enabled }),
    on(event, listener) {
      plugin.addListener(event, ({ text }) => listener(text));
    },
  };
}

/** Undefined where no pushes can arrive: in a browser, and in native apps without the push service's SDK. */
export const push: Push | undefined = Capacitor.isPluginAvailable('Push') ? phone() : undefined;
