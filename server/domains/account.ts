import { createHmac } from 'node:crypto';
import { type MakeDomain, open, refuse, requireFields } from '../domain.ts';
import { decryptPayPassword, payPasswordKey } from '../shared/pay_password.ts';
import type { Resident, World } from '../world.ts';

const signingKey = process.env.SMS_SIGNING_KEY ?? 'standinkey';

/** Sign-in, the resident's own account, and the version check. */
export const account: MakeDomain = (world) => {
  const decrypt = (text: unknown) => decryptPayPassword(world, text);
  const spendCode = (phone: unknown, code: unknown) =>
    world.takeCode(String(phone), String(code)) || refuse('验证码错误或已失效');

  return {
    calls: {
      'POST auth/front/sendCode': open(({ query, body }) => {
        requireFields(query, { texts: 'phone timestamp signature' });
        requireFields(body, { numbers: 'timestamp', texts: 'phone signature' });
        const { phone, timestamp, signature } = body;
        const age = Date.now() / 1000 - Number(timestamp);
        const expected = createHmac('sha256', signingKey).update(`${phone}|${timestamp}`).digest('hex');
        if (signature !== expected || Math.abs(age) > 2 * 86_400) refuse('签名校验失败');
        world.sendCode(String(phone));
      }),

      'POST auth/front/login/mobile': open(({ body }) => {
        requireFields(body, { numbers: 'appCode platform', texts: 'phone captcha deviceToken deviceId' });
        const phone = String(body.phone);
        spendCode(phone, body.captcha);
        const known = world.findByPhone(phone);
        const resident = known ?? world.join(phone);
        return { token: world.signIn(resident), newUser: !known, userInfo: person(world, resident) };
      }),

      'GET system/appVersion/check': open(({ query }) => {
        requireFields(query, { texts: 'platform versionCode' });
        return { needUpdate: false };
      }),

      'GET system/user/isSetPayPassword': ({ resident }) => resident.payPassword !== undefined,
      'GET system/payPassword/publicKey': () => payPasswordKey(world),
      'POST system/user/payPassword/sendCode': ({ query }) => void world.sendCode(String(query.phone)),
      'POST system/user/payPassword/setForUser': ({ resident, body }) => {
        requireFields(body, { numbers: 'type', texts: 'newPassword oldPassword? phone? code?' });
        if (body.type === 2 && decrypt(body.oldPassword) !== resident.payPassword) refuse('原支付密码不正确');
        if (body.type === 3) spendCode(body.phone, body.code);
        if (body.type === 1 && resident.payPassword !== undefined) refuse('已设置过支付密码');
        resident.payPassword = decrypt(body.newPassword);
      },

      'POST system/user/changePhone/sendNewCode': ({ query }) => {
        if (world.findByPhone(String(query.phone))) refuse('该手机号已被使用');
        world.sendCode(String(query.phone));
      },
      'POST system/user/changePhone/bind': ({ resident, query }) => {
        spendCode(query.newPhone, query.newCode);
        resident.phone = String(query.newPhone);
      },
      'GET api/member/member/cancelMember': ({ resident }) => {
        world.revoke(resident.phone);
        world.residents.splice(world.residents.indexOf(resident), 1);
      },
    },
  };
};

/** A resident as the server shows them to others and to themselves. */
export const person = (world: World, resident: Resident) => ({
  userId: resident.id,
  nickName: resident.nickName,
  avatar: world.file(resident.avatar),
  phone: resident.phone,
});
