import { constants, generateKeyPairSync, privateDecrypt } from 'node:crypto';
import { refuse } from '../domain.ts';
import type { Resident, World } from '../world.ts';

const keysOf = (world: World) =>
  world.part('payPasswordKeys', () => generateKeyPairSync('rsa', { modulusLength: 2048 }));

export const payPasswordKey = (world: World) =>
  keysOf(world).publicKey.export({ type: 'spki', format: 'pem' }).toString();

/** Decrypts a pay password that the app has encrypted with `payPasswordKey`. */
export function decryptPayPassword(world: World, text: unknown): string {
  // Some versions of Node refuse to remove PKCS#1 v1.5 padding, so this does it: 0, 2, random bytes other than 0, 0,
  // then the text.
  const key = { key: keysOf(world).privateKey, padding: constants.RSA_NO_PADDING };
  let padded: Buffer | undefined;
  try {
    padded = privateDecrypt(key, Buffer.from(String(text), 'base64'));
  } catch {
    // Thrown for data of the wrong length, which is refused below.
  }
  if (padded?.[0] !== 0 || padded[1] !== 2) return refuse('密码解密失败');
  return padded.subarray(padded.indexOf(0, 2) + 1).toString();
}

/** Refuses the call unless `typed` is the resident's password, in plain text. */
export function checkPayPassword(resident: Resident, typed: string | undefined) {
  if (resident.payPassword === undefined) refuse('请先设置支付密码');
  if (resident.payPassword !== typed) refuse('支付密码错误');
}
