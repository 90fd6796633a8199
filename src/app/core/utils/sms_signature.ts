import { hmac } from '@noble/hashes/hmac.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import { services } from '@/app/core/services';
import { TokenService } from '@/app/data/services/token_service';
import { clock } from '@/platform/clock';
import { settings } from '@/settings';
import { Failure } from './failure';
import { asMap, decodeJson } from './json_value';

/** The key that the server put into the resident's token, for builds without one of their own. */
function keyOfToken(token: string): string {
  try {
    const payload = (token.split('.')[1] ?? '').replace(/-/g, '+').replace(/_/g, '/');
    const bytes = Uint8Array.from(atob(payload), (char) => char.charCodeAt(0));
    const claims = asMap(decodeJson(new TextDecoder().decode(bytes)));
    return String(claims.user_key ?? claims.userKey ?? '').trim();
  } catch {
    return '';
  }
}

/** Signs the request for an SMS code. The timestamp is the start of the local day, in seconds. */
export function signSmsRequest(phone: string): { timestamp: number; signature: string } {
  const key = settings.smsSigningKey.trim() || keyOfToken(services.maybe(TokenService)?.token ?? '');
  if (!key) throw new Failure('短信签名密钥未配置');
  const timestamp = new Date(clock.now()).setHours(0, 0, 0, 0) / 1000;
  const signature = hmac(sha256, utf8ToBytes(key), utf8ToBytes(`${phone}|${timestamp}`));
  return { timestamp, signature: bytesToHex(signature) };
}
