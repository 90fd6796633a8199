import { registerPlugin } from '@capacitor/core';
import { onForegroundChange } from './app_lifecycle';
import { wait, withTimeout } from './clock';
import { isNative } from './native';

interface Sound {
  value: boolean;
  /** Androids can't tell whether the resident hears it: some apps play silence all day. */
  isMaybe?: boolean;
}

/** The native plugin, see `plugins/phone`. */
interface Plugin {
  isOn(): Promise<Sound>;
}

const plugin = registerPlugin<Plugin>('OtherSound');

const silence: Sound = { value: false };
const ask = async () => (isNative() ? withTimeout(1000, plugin.isOn()).catch(() => silence) : silence);

/** Asked whenever the resident comes to the app. Later, the phone may mean the app's own sound. */
let sound = ask();
onForegroundChange((isInForeground) => {
  if (isInForeground) sound = ask();
});

/**
 * Whether the resident came to the app with music, a radio or a phone call, and still hears it. Phones stop these for the
 * app's films and recordings, so nothing may begin by itself then.
 */
export async function isOtherSoundOn(): Promise<boolean> {
  // The app that the resident has just left may still be falling silent.
  sound = sound.then((before) => (before.value ? wait(1000).then(ask) : before));
  return (await sound).value;
}

/** The same, but also true if the phone can't tell. */
export const mayOtherSoundBeOn = async () => (await isOtherSoundOn()) || (await sound).isMaybe === true;
