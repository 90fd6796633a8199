import { Capacitor, registerPlugin } from '@capacitor/core';
import { wait } from './clock';
import { type CameraFailure, openMedia } from './live_camera';
import { locationAlways } from './location_always';
import { isNative, systemName } from './native';
import { queue } from './queue';

export type PermissionName = 'location' | 'location_background' | 'camera' | 'microphone' | 'photo_library';

/** `prompt`: the phone would ask the resident, or can't tell now because its location service is off. */
export type PermissionAnswer = 'granted' | 'denied' | 'prompt';

export interface Permissions {
  /** Doesn't ask the resident. */
  check(name: PermissionName): Promise<PermissionAnswer>;
  /** Shows the phone's permission dialog, if the phone still allows that. */
  request(name: PermissionName): Promise<PermissionAnswer>;
  /** Opens this app's page in the phone's settings. Resolves with whether that worked. */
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

/** Asks the phone, because its web view only knows the answer after it has requested the device itself. */
const phoneMedia = {
  camera: async () => (await (await import('@capacitor/camera')).Camera.checkPermissions()).camera,
  microphone: async () => (await microphone.checkPermissions()).microphone,
};

/** Camera and microphone are requested with `getUserMedia`, on phones too: it shows the phone's permission dialog. */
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
      // Devices only have a label if the page may use them.
      const devices = (await navigator.mediaDevices?.enumerateDevices()) ?? [];
      return devices.some((device) => device.kind === kind && device.label) ? 'granted' : 'prompt';
    },
    async request() {
      try {
        const stream = await openMedia(wanted);
        for (const track of stream.getTracks()) track.stop();
        return 'granted';
      } catch (error) {
        // A device that is missing or busy hasn't been refused. That error shows when the device is opened.
        return (error as CameraFailure).reason === 'refused' ? 'denied' : 'granted';
      }
    },
  };
};

const browserLocation: Way = {
  check: async () => (await query('geolocation')) ?? 'prompt',
  async request() {
    // Browsers only ask the resident when a page requests a position.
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

/** Both calls reject while the phone's location service is off. That isn't a refusal, so it counts as `prompt`. */
const phoneLocation: Way = {
  async check() {
    const state = await (await plugin()).Geolocation.checkPermissions().catch(() => undefined);
    const answers = [state?.location, state?.coarseLocation];
    if (answers.includes('granted')) return 'granted';
    return answers.includes('denied') ? 'denied' : 'prompt';
  },
  async request() {
    // `Geolocation` asks iPhones only once, and never answers if they are locked meanwhile.
    if (systemName() === 'iOS') {
      await locationAlways.requestPermissions({ permissions: ['location'] });
      return phoneLocation.check();
    }
    const state = await (await plugin()).Geolocation.requestPermissions().catch(() => undefined);
    if (!state) return 'prompt';
    return state.location === 'granted' || state.coarseLocation === 'granted' ? 'granted' : 'denied';
  },
};

/** The permission to measure positions in the background, for which phones ask separately. */
const phoneLocationAlways: Way = {
  async check() {
    const { backgroundLocation } = await locationAlways.checkPermissions();
    return backgroundLocation === 'granted' ? 'granted' : 'prompt';
  },
  async request() {
    const { backgroundLocation } = await locationAlways.requestPermissions({
      permissions: ['backgroundLocation'],
    });
    return backgroundLocation === 'granted' ? 'granted' : 'denied';
  },
};

const ways: Record<PermissionName, Way> = {
  location: isNative() ? phoneLocation : browserLocation,
  // Browsers give no positions to a page in the background.
  location_background: isNative() ? phoneLocationAlways : always('denied'),
  camera: media('camera'),
  microphone: media('microphone'),
  // The phone's own picker needs no permission, because the app only gets the pictures that the resident picks.
  photo_library: always('granted'),
};

async function openSettings(): Promise<boolean> {
  if (!isNative()) return false;
  const { BluetoothLe } = await import('@capacitor-community/bluetooth-le');
  return BluetoothLe.openAppSettings().then(
    () => true,
    () => false,
  );
}

const inTurn = queue();

/** Nobody can touch the page while a dialog is open. */
async function untilTouched() {
  // A slow phone takes a moment to open the dialog.
  await wait(3000);
  const options = { capture: true, once: true };
  await new Promise((resolve) => globalThis.addEventListener?.('pointerdown', resolve, options));
}

/**
 * While a permission dialog is open, Android ignores other requests. So each waits until the one before is answered.
 * Some never are: a touch then shows that no dialog is open.
 */
export async function askInTurn<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  if (Capacitor.getPlatform() !== 'android') return ask();
  const { answer } = await inTurn(async () => {
    const answer = ask();
    await Promise.race([answer.catch(() => undefined), untilTouched()]);
    return { answer };
  });
  return answer;
}

export const permissions: Permissions = {
  check: (name) => ways[name].check(),
  request: (name) => askInTurn(() => ways[name].request()),
  openSettings,
};
