import { isNative } from './native';

/** Small values that outlive the app's process. Reads are immediate once `load` has completed. */
export interface Preferences {
  load(): Promise<void>;
  get(key: string): string | undefined;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
}

const web: Preferences = {
  load: async () => {},
  get: (key) => localStorage.getItem(key) ?? undefined,
  set: async (key, value) => localStorage.setItem(key, value),
  remove: async (key) => localStorage.removeItem(key),
};

/** The module, never the plugin itself: a promise would take the plugin for another promise and wait for ever. */
const plugin = () => import('@capacitor/preferences');

class PhonePreferences implements Preferences {
  #values = new Map<string, string>();

  async load() {
    const { Preferences } = await plugin();
    const { keys } = await Preferences.keys();
    await Promise.all(
      keys.map(async (key) => this.#values.set(key, (await Preferences.get({ key })).value ?? '')),
    );
  }

  get(key: string) {
    return this.#values.get(key);
  }

  async set(key: string, value: string) {
    this.#values.set(key, value);
    await (await plugin()).Preferences.set({ key, value });
  }

  async remove(key: string) {
    this.#values.delete(key);
    await (await plugin()).Preferences.remove({ key });
  }
}

export const preferences: Preferences = isNative() ? new PhonePreferences() : web;
