import { expect, test, vi } from 'vitest';

const items = new Map<string, { data: string; access: number }>();
let isLocked = false;
let hasDeadKey = false;
const methods = ['internalSetItem', 'internalGetItem', 'internalRemoveItem'];
vi.stubGlobal('webkit', { messageHandlers: { bridge: {} } });
vi.stubGlobal('Capacitor', {
  isNativePlatform: () => true,
  PluginHeaders: [{ name: 'SecureStorage', methods: methods.map((name) => ({ name, rtype: 'promise' })) }],
  async nativePromise(_plugin: string, method: string, { prefixedKey = '', data = '', access = 0 }) {
    if (method === 'internalRemoveItem') {
      hasDeadKey = false;
      return { success: items.delete(prefixedKey) };
    }
    if (hasDeadKey) throw new Error('An OS error occurred (InvalidKeyException)');
    if (method === 'internalSetItem') return void items.set(prefixedKey, { data, access });
    const item = items.get(prefixedKey);
    const { afterFirstUnlock, afterFirstUnlockThisDeviceOnly } = KeychainAccess;
    const isOpen =
      !isLocked || [afterFirstUnlock, afterFirstUnlockThisDeviceOnly].includes(item?.access ?? 0);
    // The plugin reports what it can't read like a missing item, without an error.
    return { data: isOpen ? item?.data : null };
  },
});
const { KeychainAccess } = await import('@aparajita/capacitor-secure-storage');
const { secureStore } = await import('@/platform/secure_store');

test('the app can read its secrets while the iPhone is locked', async () => {
  await secureStore.set('auth_token', 'token');
  isLocked = true;
  expect(await secureStore.get('auth_token')).toBe('token');
});

test('a new sign-in is stored although Android has kept a key that no longer works', async () => {
  hasDeadKey = true;
  await secureStore.set('auth_token', 'new token');
  expect(await secureStore.get('auth_token')).toBe('new token');
});

test('residents stay signed in when the key store fails for a moment', async () => {
  await secureStore.set('auth_token', 'token');
  const read = vi.spyOn(items, 'get').mockReturnValueOnce(undefined);
  expect(await secureStore.get('auth_token')).toBe('token');
  read.mockThrowOnce(new Error('An OS error occurred (InvalidKeyException)'));
  expect(await secureStore.get('auth_token')).toBe('token');
});
