import { isNative } from './native';
import { preferences } from './preferences';

/** For secrets: the phone's own key store; a browser has none, so there it is the preferences. */
export interface SecureStore {
  get(key: string): Promise<string | undefined>;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
}

const web: SecureStore = {
  get: async (key) => preferences.get(key),
  set: (key, value) => preferences.set(key, value),
  remove: (key) => preferences.remove(key),
};

const plugin = async () => {
  const module = await import('@aparajita/capacitor-secure-storage');
  // Otherwise iPhones hand the secrets on to the resident's next phone.
  await module.SecureStorage.setDefaultKeychainAccess(module.KeychainAccess.whenUnlockedThisDeviceOnly);
  return module;
};

const phone: SecureStore = {
  get: async (key) => (await (await plugin()).SecureStorage.getItem(key)) ?? undefined,
  set: async (key, value) => (await plugin()).SecureStorage.setItem(key, value),
  remove: async (key) => (await plugin()).SecureStorage.removeItem(key),
};

export const secureStore: SecureStore = isNative() ? phone : web;
