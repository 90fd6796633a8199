import { expect, test, vi } from 'vitest';
import { openOutside } from '@/platform/app_info';

vi.mock('@/platform/native', () => ({ isNative: () => true }));
vi.mock('@capacitor/app-launcher', () => ({
  AppLauncher: {
    /** Like iPhones before iOS 17, only takes addresses whose special characters are encoded. */
    async openUrl({ url }: { url: string }) {
      if (/[^!-~]/.test(url)) throw new Error('Invalid URL');
      return { completed: true };
    },
  },
}));

test('a file with a Chinese name opens on older iPhones, too', async () => {
  expect(await openOutside('https://files.example/物业 通知.pdf')).toBe(true);
});
