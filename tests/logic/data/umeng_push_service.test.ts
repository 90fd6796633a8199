import { beforeEach, expect, test, vi } from 'vitest';
import { services } from '@/app/core/services';
import { LoggerService } from '@/app/data/services/logger_service';
import { UmengPushService } from '@/app/data/services/umeng_push_service';
import type { Push } from '@/platform/push';
import { settings } from '@/settings';
import { time } from '../time.ts';

let calls: string[];
let id: string;
let tell: (token: string) => void;
let printed: string[];

const phone: Push = {
  checkPermission: async () => 'prompt',
  requestPermission: async () => {
    calls.push('ask');
    return 'denied';
  },
  register: async ({ androidKey }) => void calls.push(`register ${androidKey}`),
  registeredId: async () => id,
  setEnabled: async (enabled) => void calls.push(`enabled ${enabled}`),
  on(event, listener) {
    if (event === 'deviceToken') tell = listener;
  },
};

beforeEach(() => {
  time.stop();
  printed = [];
  vi.spyOn(console, 'debug').mockImplementation((line) => printed.push(line));
  services.put(LoggerService, new LoggerService());
  settings.pushAndroidKey = 'key';
  settings.pushMessageSecret = 'secret';
  calls = [];
  id = '';
});

test('registers at the start, and finds the token when the push service gives it', async () => {
  const push = await new UmengPushService(phone).init();
  expect(calls).toEqual(['ask', 'register key']);
  id = ' device-1 ';
  await time.advance(1000);
  expect(await push.resolveDeviceToken()).toBe('device-1');
  tell(' ');
  tell('device-2');
  expect(push.deviceToken).toBe('device-2');
  expect(new UmengPushService(phone).deviceToken).toBe('device-2');
  expect(printed.join()).not.toContain('device-');
});

test('resolveDeviceToken gives up after four seconds, as the sign-in waits for it', async () => {
  const push = new UmengPushService({ ...phone, register: () => new Promise(() => {}) });
  const token = push.resolveDeviceToken();
  await time.advance(4000);
  expect(await token).toBe('');
});

test('resolveDeviceToken returns an empty text at once on phones without a push service', async () => {
  const push = new UmengPushService(undefined);
  expect(await push.resolveDeviceToken()).toBe('');
  await push.setPushEnabled(true);
  expect(printed.join()).toContain('友盟推送未配置');
});

test('switched off, pushes stay off after a restart', async () => {
  const push = await new UmengPushService(phone).init();
  await push.setPushEnabled(false);
  calls = [];
  const next = await new UmengPushService(phone).init();
  expect(next.pushEnabled).toBe(false);
  expect(calls).toEqual(['enabled false']);
  await next.setPushEnabled(true);
  expect(calls).toEqual(['enabled false', 'ask', 'register key', 'enabled true']);
  expect(next.isRefused).toBe(true);
});
