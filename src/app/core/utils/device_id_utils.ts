import { isNative } from '@/platform/native';
import { preferences } from '@/platform/preferences';
import { randomUuid } from '@/platform/random_uuid';

const key = 'app_stable_device_id';
let creating: Promise<string> | undefined;

async function createDeviceId(): Promise<string> {
  const id = (await readNativeDeviceId()) || randomUuid();
  await preferences.set(key, id);
  return id;
}

async function readNativeDeviceId(): Promise<string> {
  if (!isNative()) return '';
  try {
    const { Device } = await import('@capacitor/device');
    return (await Device.getId()).identifier.trim();
  } catch {
    return '';
  }
}

export const DeviceIdUtils = {
  /** Identifies this installation of the app; the same at every start. */
  async getDeviceId(): Promise<string> {
    const stored = preferences.get(key)?.trim();
    if (stored) return stored;
    creating ??= createDeviceId().finally(() => {
      creating = undefined;
    });
    return creating;
  },
};
