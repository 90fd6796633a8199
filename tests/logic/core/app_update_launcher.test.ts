import { afterEach, expect, test, vi } from 'vitest';
import { openAppUpdateUrl } from '@/app/core/utils/app_update_launcher';
import * as appInfo from '@/platform/app_info';
import * as native from '@/platform/native';

afterEach(() => {
  vi.restoreAllMocks();
});

test.each([
  [' https://dl.test/app.apk ', 'https://dl.test/app.apk'],
  ['appmarket://details?id=1', 'appmarket://details?id=1'],
  // Instead of an address that could run code in the app, the app store opens.
  ['javascript:alert(localStorage.auth_token)', expect.stringMatching(/^market:/)],
  ['data:text/html,<script>1</script>', expect.stringMatching(/^market:/)],
  ['', expect.stringMatching(/^market:/)],
])('the update at "%s" opens %s', async (url, opened) => {
  const open = vi.spyOn(appInfo, 'openOutside').mockResolvedValue(true);
  expect(await openAppUpdateUrl(url)).toBe(true);
  expect(open.mock.calls).toEqual([[opened]]);
});

test.each(['https://dl.test/app.apk?v=2', 'market://details?id=1', ''])(
  'iPhones, which can do nothing with the update at "%s", open their App Store',
  async (url) => {
    vi.spyOn(native, 'systemName').mockReturnValue('iOS');
    const open = vi.spyOn(appInfo, 'openOutside').mockImplementation(async (to) => !to.startsWith('market:'));
    expect(await openAppUpdateUrl(url)).toBe(true);
    expect(open.mock.lastCall).toEqual([expect.stringMatching(/^itms-apps:/)]);
  },
);
