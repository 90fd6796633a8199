import { expect, test, vi } from 'vitest';
import { SettingsCenterController } from '@/app/modules/settings/controllers/settings_center_controller';
import { SettingsPayPasswordController } from '@/app/modules/settings/controllers/settings_pay_password_controller';
import { eventually } from '../eventually.ts';
import { loseReplies, server, signIn, withServer, xiaoman } from '../stand_in.ts';

withServer();

function openForm(name: string, texts: Record<string, string>) {
  const close = vi.fn();
  const form = new SettingsPayPasswordController({
    name,
    close,
  } as never);
  for (const [field, text] of Object.entries(texts)) Object.assign(form[field as 'password'], { text });
  return { form, close };
}

test('setting the first pay password succeeds when only its response gets lost', async () => {
  const resident = signIn('13600136000');
  const { form, close } = openForm('/settings/pay-password', { password: '135790', repeated: '135790' });
  loseReplies('/setForUser');
  await form.submit();
  expect(resident.payPassword).toBe('135790');
  expect(close).toHaveBeenCalledWith(true);
});

test('a forgotten pay password can be replaced with a code sent to the typed number', async () => {
  const resident = signIn(xiaoman);
  const typed = { phone: '13612345678', password: '246802', repeated: '246802' };
  const { form, close } = openForm('/settings/pay-password/forget', typed);
  await form.smsCode.send();
  form.code.text = server.world.code('13612345678') ?? '';
  await form.submit();
  expect(close).toHaveBeenCalledWith(true);
  expect(resident.payPassword).toBe('246802');
});

test('a version check that fails keeps the newer version that is known', async () => {
  signIn(xiaoman);
  const path = 'system/appVersion/check';
  server.control.next(path, { envelope: { code: 200, data: { needUpdate: true, versionName: '2.0.0' } } });
  const center = new SettingsCenterController();
  center.onInit();
  await eventually(() => expect(center.hasNewVersion).toBe(true));
  server.control.next(path, { status: 500 });
  center.onInit();
  await eventually(() => expect(server.control.requestsTo(path)).toHaveLength(2));
  expect(center.versionName).toBe('2.0.0');
});
