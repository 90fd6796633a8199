import type { Int64 } from '@/app/core/utils/json_value';
import { TokenService } from '@/app/data/services/token_service';
import { preferences } from '@/platform/preferences';
import { settings } from '@/settings';

type Entries = Record<string, string>;

/** Under which the phone remembers for whom the shop's own storage was emptied last: whatever is there since is theirs. */
const ownerKey = 'merchant_web_last_user_id';

/** The web shop in which residents with a business manage it, and how it learns who they are. */
export const MerchantWebSession = {
  /** Empty in builds without a shop. */
  get baseUrl() {
    return settings.merchantWeb;
  },

  /** Whether the shop may still know somebody else, who has used this phone before. */
  get isOthers(): boolean {
    const { userId } = TokenService;
    return settings.merchantWeb !== '' && userId > 0 && preferences.get(ownerKey) !== String(userId);
  },

  /** The shop has forgotten whoever was there. */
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
