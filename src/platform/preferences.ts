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

class PhonePreferences implements Preferences {
  #values = new Map<string, string>();
  #plugin = import('@capacitor/preferences').then((module) => module.Preferences);

  async load() {
    const plugin = await this.#plugin;
    const { keys } = await plugin.keys();
    await Promise.all(
      keys.map(async (key) => this.#values.set(key, (await plugin.get({ key })).value ?? '')),
    );
  }

  get(key: string) {
    return this.#values.get(key);
  }

  async set(key: string, value: string) {
    await (await this.#plugin).set({ key, value });
    this.#values.set(key, value);
  }

  async remove(key: string) {
    await (await this.#plugin).remove({ key });
    this.#values.delete(key);
  }
}

export const preferences: Preferences = isNative() ? new PhonePreferences() : web;
