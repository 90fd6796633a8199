import type { Int64 } from '@/app/core/utils/json_value';
import { TokenService } from '@/app/data/services/token_service';
import { preferences } from '@/platform/preferences';
import { settings } from '@/settings';

type Entries = Record<string, string>;

/** Preference with the id of the resident for whom the web app's storage was last cleared. */
const ownerKey = 'merchant_web_last_user_id';

/** The web app in which merchants manage their shop, and the sign-in data that it gets from this app. */
export const MerchantWebSession = {
  /** Empty in builds without the merchants' web app. */
  get baseUrl() {
    return settings.merchantWeb;
  },

  /** Whether the web app's storage may still have the data of another resident who has used this phone. */
  get isOthers(): boolean {
    const { userId } = TokenService;
    return settings.merchantWeb !== '' && userId > 0 && preferences.get(ownerKey) !== String(userId);
  },

  /** Called after the web app's storage was cleared: from then on it belongs to the signed-in resident. */
  takeOver: () => preferences.set(ownerKey, String(TokenService.userId)),

  authParameters(accessToken: string, account: string, userId: Int64): Entries {
    return { accessToken, account, USERID: String(userId), USER_ID: String(userId) };
  },

  buildUri(entries: Entries): URL {
    const url = new URL(MerchantWebSession.baseUrl);
    for (const [key, value] of Object.entries(entries)) url.searchParams.set(key, value);
    return url;
  },
};
