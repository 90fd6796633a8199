import type { Wechat } from '@/platform/wechat';
import { settings } from '@/settings';

/** WeChat app ids begin with "wx". The settings template contains a placeholder with "replace" instead. */
const isAppIdConfigured = () => /^wx(?!.*replace)/.test(settings.wechatAppId);

export type WechatReadyResult =
  'ready' | 'notSupported' | 'notConfigured' | 'registrationFailed' | 'notInstalled';

/** Counts a failed plugin call as `false`. */
const orFalse = (answer: Promise<boolean>) => answer.catch(() => false);

/** Whether WeChat can be opened now; it may have been installed since the last time. */
export async function checkWechat(wechat: Wechat): Promise<WechatReadyResult> {
  if (wechat.isMissing) return 'notSupported';
  if (!isAppIdConfigured()) return 'notConfigured';
  const isRegistered = await orFalse(wechat.register(settings.wechatAppId));
  // Checked before `isRegistered`, because Android also refuses the registration when WeChat isn't installed.
  if (!(await orFalse(wechat.isInstalled()))) return 'notInstalled';
  return isRegistered ? 'ready' : 'registrationFailed';
}
