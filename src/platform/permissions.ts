import { registerPlugin } from '@capacitor/core';
import type { BackgroundGeolocationPermissionStatus } from '@capgo/background-geolocation';
import { type CameraFailure, openMedia } from './live_camera';
import { isNative } from './native';

export type PermissionName = 'location' | 'location_background' | 'camera' | 'microphone' | 'photo_library';

/** `prompt`: the phone would ask, or has nobody to ask right now. */
export type PermissionAnswer = 'granted' | 'denied' | 'prompt';

export interface Permissions {
  /** Never shows anything. */
  check(name: PermissionName): Promise<PermissionAnswer>;
  /** Shows the phone's own question, if it still asks. */
  request(name: PermissionName): Promise<PermissionAnswer>;
  /** Opens this app's page in the phone's settings; answers whether that worked. */
  openSettings(): Promise<boolean>;
}

interface Way {
  check(): Promise<PermissionAnswer>;
  request(): Promise<PermissionAnswer>;
}
const always = (answer: PermissionAnswer): Way => ({
  check: async () => answer,
  request: async () => answer,
});

async function query(name: string): Promise<PermissionAnswer | undefined> {
  try {
    return (await navigator.permissions.query({ name } as PermissionDescriptor)).state;
  } catch {
    return undefined;
  }
}

const microphone = registerPlugin<{ checkPermissions(): Promise<{ microphone: string }> }>('Microphone');

/** What the phone has been told. Its web view only knows once it has asked. */
const phoneMedia = {
  camera: async () => (await (await import('@capacitor/camera')).Camera.checkPermissions()).camera,
  microphone: async () => (await microphone.checkPermissions()).microphone,
};

/** Camera and microphone are asked for in the web's way, which raises the phone's own question in the app's shell. */
const media = (name: 'camera' | 'microphone'): Way => {
  const [kind, wanted] =
    name === 'camera'
      ? (['videoinput', { video: true }] as const)
      : (['audioinput', { audio: true }] as const);
  return {
    async check() {
      if (isNative()) {
        const state = await phoneMedia[name]();
        return state === 'granted' || state === 'denied' ? state : 'prompt';
      }
      const state = await query(name);
      if (state) return state;
      // Devices only have names for pages that may use them.
      const devices = (await navigator.mediaDevices?.enumerateDevices()) ?? [];
      return devices.some((device) => device.kind === kind && device.label) ? 'granted' : 'prompt';
    },
    async request() {
      try {
        const stream = await openMedia(wanted);
        for (const track of stream.getTracks()) track.stop();
        return 'granted';
      } catch (error) {
        // What is missing or busy hasn't been refused; whoever opens it learns that.
        return (error as CameraFailure).reason === 'refused' ? 'denied' : 'granted';
      }
    },
  };
};

const browserLocation: Way = {
  check: async () => (await query('geolocation')) ?? 'prompt',
  async request() {
    // Only the wish for a position raises the question.
    const refused = await new Promise<boolean>((resolve) => {
      navigator.geolocation.getCurrentPosition(
        () => resolve(false),
        (error) => resolve(error.code === error.PERMISSION_DENIED),
        { maximumAge: Number.POSITIVE_INFINITY, timeout: 10_000 },
      );
    });
    return refused ? 'denied' : ((await query('geolocation')) ?? 'granted');
  },
};

const plugin = () => import('@capacitor/geolocation');

const alwaysPlugin = () => import('@capgo/background-geolocation');

const standOf = ({ backgroundLocation = 'prompt' }: BackgroundGeolocationPermissionStatus) =>
  backgroundLocation === 'granted' || backgroundLocation === 'always' ? 'granted' : 'prompt';

/** Both calls fail while the phone's location service is off; that is no refusal. */
const phoneLocation: Way = {
  async check() {
    const state = await (await plugin()).Geolocation.checkPermissions().catch(() => undefined);
    return state?.location === 'granted' || state?.coarseLocation === 'granted' ? 'granted' : 'prompt';
  },
  async request() {
    const state = await (await plugin()).Geolocation.requestPermissions().catch(() => undefined);
    if (!state) return 'prompt';
    return state.location === 'granted' || state.coarseLocation === 'granted' ? 'granted' : 'denied';
  },
};

/** Phones ask for it apart from the rest. */
const phoneLocationAlways: Way = {
  check: async () => standOf(await (await alwaysPlugin()).BackgroundGeolocation.checkPermissions()),
  async request() {
    const { BackgroundGeolocation } = await alwaysPlugin();
    const state = await BackgroundGeolocation.requestPermissions({ permissions: ['backgroundLocation'] });
    return standOf(state) === 'granted' ? 'granted' : 'denied';
  },
};

const ways: Record<PermissionName, Way> = {
  location: isNative() ? phoneLocation : browserLocation,
  // Browsers don't measure for a page that nobody looks at.
  location_background: isNative() ? phoneLocationAlways : always('denied'),
  camera: media('camera'),
  microphone: media('microphone'),
  // Pictures come through the phone's own picker, which hands over what the resident picked without asking.
  photo_library: always('granted'),
};

async function openSettings(): Promise<boolean> {
  if (!isNative()) return false;
  const { AndroidSettings, IOSSettings, NativeSettings } = await import('capacitor-native-settings');
  const page = { optionAndroid: AndroidSettings.ApplicationDetails, optionIOS: IOSSettings.App };
  return (await NativeSettings.open(page)).status;
}

export const permissions: Permissions = {
  check: (name) => ways[name].check(),
  request: (name) => ways[name].request(),
  openSettings,
};
