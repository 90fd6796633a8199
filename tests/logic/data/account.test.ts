import { afterAll, beforeAll, expect, test } from 'vitest';
import { services } from '@/app/core/services';
import { signSmsRequest } from '@/app/core/utils/sms_signature';
import { loginByMobile, sendLoginCode } from '@/app/data/providers/auth';
import { getIsSetPayPassword, modifyPayPassword, setPayPassword } from '@/app/data/providers/settings';
import { TokenService } from '@/app/data/services/token_service';
import { setHttpTransport } from '@/platform/http_transport';
import { settings } from '@/settings';
import { type StandIn, startStandIn } from '../../../server/stand_in.ts';

let standIn: StandIn;

beforeAll(async () => {
  standIn = await startStandIn();
  setHttpTransport(async ({ url, method, headers, body }) => {
    const { pathname, search } = new URL(url);
    const reply = await fetch(`${standIn.url}/prod-api${pathname}${search}`, { method, headers, body });
    return { status: reply.status, text: await reply.text() };
  });
  services.put(TokenService, new TokenService());
});
afterAll(async () => {
  setHttpTransport();
  await standIn.close();
});

test('signs in with a signed code request, then sets and changes the pay password', async () => {
  const phone = '13900139000';
  expect(() => signSmsRequest(phone)).toThrow('短信签名密钥未配置');
  settings.smsSigningKey = 'standinkey';
  const { signature, timestamp } = signSmsRequest(phone);
  await sendLoginCode(phone, signature, timestamp);
  const { token, user, newUser } = await loginByMobile(standIn.world.code(phone) ?? '', 'device', '', phone);
  expect([newUser, user.userId]).toEqual([false, 1948327650219483137n]);
  await TokenService.to.saveToken(token);

  expect(await getIsSetPayPassword()).toBe(false);
  await setPayPassword('123456');
  expect(await getIsSetPayPassword()).toBe(true);
  await expect(modifyPayPassword('654321', '000000')).rejects.toThrow('温馨提示:原支付密码不正确');
  await modifyPayPassword('654321', '123456');
  expect(standIn.world.byPhone(phone)?.payPassword).toBe('654321');
});
