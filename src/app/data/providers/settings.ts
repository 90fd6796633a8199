import { DioHttp, requireSignIn } from '@/app/core/utils/dio_http';
import { Failure, SignedOut, Unanswered } from '@/app/core/utils/failure';
import { isMap, parseBool } from '@/app/core/utils/json_value';
import { AppUpdateCheck } from '@/app/data/models/app_update_check';
import { TokenService } from '@/app/data/services/token_service';

const loading = { extra: { loading: true } };

/** Returns undefined when the response contains no version data. */
export async function checkAppVersion(versionCode: string): Promise<AppUpdateCheck | undefined> {
  // The server has one list of versions for Android and iOS, under the name "android".
  const queryParameters = { platform: 'android', versionCode };
  const { data } = await DioHttp.get('system/appVersion/check', { queryParameters });
  return isMap(data) ? AppUpdateCheck.fromJson(data) : undefined;
}

export async function isPayPasswordSet(): Promise<boolean> {
  const { data } = requireSignIn(await DioHttp.get('system/user/isSetPayPassword'));
  return parseBool(data);
}

function readPublicKey(data: unknown): string {
  if (typeof data === 'string') return data.trim();
  if (!isMap(data)) return '';
  const texts = [data.publicKey, data.key, data.rsaPublicKey].map((value) => String(value ?? '').trim());
  return texts.find(Boolean) ?? '';
}

function normalizePublicKey(key: string): string {
  if (key.startsWith('-----BEGIN')) return key;
  const lines = key.replace(/\s/g, '').match(/.{1,64}/g) ?? [];
  return ['-----BEGIN PUBLIC KEY-----', ...lines, '-----END PUBLIC KEY-----'].join('\n');
}

/** Encrypts the pay password with the server's public key, which is fetched for every call. */
export async function encryptPayPassword(password: string): Promise<string> {
  const { data } = requireSignIn(await DioHttp.get('system/payPassword/publicKey'));
  const key = readPublicKey(data);
  if (!key) throw new Failure('获取RSA公钥失败');
  const { JSEncrypt } = await import('jsencrypt');
  const rsa = new JSEncrypt();
  try {
    rsa.setPublicKey(normalizePublicKey(key));
  } catch {
    throw new Failure('RSA公钥格式错误');
  }
  const encrypted = rsa.encrypt(password);
  if (!encrypted) throw new Failure('RSA公钥格式错误');
  return encrypted;
}

const setForUser = (data: Record<string, unknown>) =>
  DioHttp.post('system/user/payPassword/setForUser', { data, ...loading });

export async function setPayPassword(newPassword: string) {
  await setForUser({ type: 1, newPassword: await encryptPayPassword(newPassword) });
}

export async function modifyPayPassword(newPassword: string, oldPassword: string) {
  await setForUser({
    type: 2,
    newPassword: await encryptPayPassword(newPassword),
    oldPassword: await encryptPayPassword(oldPassword),
  });
}

export async function forgetPayPassword(code: string, newPassword: string, phone: string) {
  const proof = { ...(phone && { phone }), ...(code && { code }) };
  await setForUser({ type: 3, newPassword: await encryptPayPassword(newPassword), ...proof });
}

export async function sendPayPasswordCode(phone: string) {
  await DioHttp.post('system/user/payPassword/sendCode', { queryParameters: { phone }, ...loading });
}

export async function sendChangePhoneCode(phone: string) {
  await DioHttp.post('system/user/changePhone/sendNewCode', { queryParameters: { phone }, ...loading });
}

export async function changePhone(newCode: string, newPhone: string) {
  await DioHttp.post('system/user/changePhone/bind', { queryParameters: { newPhone, newCode }, ...loading });
}

/** Deletes the resident's account. */
export async function cancelMemberAccount() {
  const tokens = TokenService.to;
  try {
    await DioHttp.get('api/member/member/cancelMember', { extra: { loading: true, changesData: true } });
  } catch (error) {
    if (!(error instanceof Unanswered)) throw error;
    tokens.mayBeDeleted = true;
    // If the server still accepts the token, the account hasn't been deleted.
    await isPayPasswordSet().then(
      () => {
        tokens.mayBeDeleted = false;
      },
      (why) => {
        if (why instanceof SignedOut) throw why;
      },
    );
    throw error;
  }
}
