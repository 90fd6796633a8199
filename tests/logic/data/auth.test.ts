import { expect, test, vi } from 'vitest';
import { signSmsRequest } from '@/app/core/utils/sms_signature';
import * as toasts from '@/app/core/widgets/toast';
import { UserInfoModel } from '@/app/data/models/user_info_model';
import { loginByMobile, sendLoginCode } from '@/app/data/providers/auth';
import {
  cancelMemberAccount,
  isPayPasswordSet,
  modifyPayPassword,
  setPayPassword,
} from '@/app/data/providers/settings';
import { AppBootstrapService } from '@/app/data/services/app_bootstrap_service';
import { ownPreferences } from '@/app/data/services/own_preferences';
import { TokenService } from '@/app/data/services/token_service';
import { preferences } from '@/platform/preferences';
import { secureStore } from '@/platform/secure_store';
import { settings } from '@/settings';
import { server, signIn, withServer, zhou } from '../stand_in.ts';
import { time } from '../time.ts';

withServer();

test('signs in with a signed code request, then sets and changes the pay password', async () => {
  expect(() => signSmsRequest(zhou)).toThrow('短信签名密钥未配置');
  settings.smsSigningKey = 'standinkey';
  const { signature, timestamp } = signSmsRequest(zhou);
  await sendLoginCode(zhou, signature, timestamp);
  const { token, user, newUser } = await loginByMobile(server.world.code(zhou) ?? '', 'device', '', zhou);
  expect([newUser, user.userId]).toEqual([false, 1948327650219483137n]);
  await TokenService.to.saveToken(token);

  expect(await isPayPasswordSet()).toBe(false);
  await setPayPassword('123456');
  expect(await isPayPasswordSet()).toBe(true);
  await expect(modifyPayPassword('654321', '000000')).rejects.toThrow('温馨提示:原支付密码不正确');
  await modifyPayPassword('654321', '123456');
  expect(server.world.byPhone(zhou).payPassword).toBe('654321');
});

test('loads the resident from the server when the stored user info is unreadable', async () => {
  // Timers that `ensureStarted` leaves behind must not run during other tests.
  time.stop();
  const resident = server.world.byPhone(zhou);
  await preferences.set('auth_user_info', '{"ownerId":');
  await preferences.set('auth_token', resident ? server.world.signIn(resident) : '');
  await AppBootstrapService.ensureStarted();
  expect(TokenService.userId).toBe(resident.id);
  expect((await new TokenService().init()).userInfo?.userId).toBe(resident.id);
});

test('signs in even when the phone can not keep the token', async () => {
  vi.spyOn(secureStore, 'set').mockRejectedValueOnce(new Error('KeyStore'));
  await TokenService.to.saveToken('token');
  expect(TokenService.to.token).toBe('token');
});

test('signs out even when the phone can not remove the token', async () => {
  await TokenService.to.saveToken('token');
  await TokenService.to.saveUserInfo(UserInfoModel.fromJson({ userId: 5 }));
  vi.spyOn(secureStore, 'remove').mockRejectedValueOnce(new Error('KeyStore'));
  await TokenService.to.removeToken();
  expect(TokenService.isSignedIn).toBe(false);
  expect((await new TokenService().init()).hasToken).toBe(false);
});

test.each([
  ['the response got lost', { loseResponse: true }, '注销成功'],
  ['the request never arrived', { loseRequest: true }, '登录已过期，请重新登录'],
  ['the sign-in had expired before', { envelope: { code: 401 } }, '登录已过期，请重新登录'],
])('tells a deleted account from an expired sign-in when %s', async (_, script, told) => {
  const { control, world } = server;
  const toast = vi.spyOn(toasts, 'toast').mockImplementation(() => {});
  signIn(zhou);
  const own = ownPreferences.hold();
  own.set('im_draft_1', '晚上来吃饭');
  control.next('api/member/member/cancelMember', script);
  await expect(cancelMemberAccount()).rejects.toThrow();
  expect(TokenService.isSignedIn).toBe('loseRequest' in script);
  world.revoke(zhou);
  if (TokenService.isSignedIn) await expect(isPayPasswordSet()).rejects.toThrow();
  expect(toast.mock.calls[0]).toEqual([told]);
  expect(own.get('im_draft_1') === undefined).toBe(told === '注销成功');
});
