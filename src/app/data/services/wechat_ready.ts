import type { Wechat } from '@/platform/wechat';
import { settings } from '@/settings';

/** The id that WeChat gave the app; templates of settings hold a text to be replaced. */
const isAppIdConfigured = () => /^wx(?!.*replace)/.test(settings.wechatAppId);

export type WechatReadyResult =
  'ready' | 'notSupported' | 'notConfigured' | 'registrationFailed' | 'notInstalled';

/** A phone whose shell can't answer counts as one that said no. */
const said = (answer: Promise<boolean>) => answer.catch(() => false);

/** Whether WeChat can be opened now; it may have been installed since the last time. */
export async function readyWechat(wechat: Wechat): Promise<WechatReadyResult> {
  if (wechat.isMissing) return 'notSupported';
  if (!isAppIdConfigured()) return 'notConfigured';
  if (!(await said(wechat.register(settings.wechatAppId)))) return 'registrationFailed';
  return (await said(wechat.isInstalled())) ? 'ready' : 'notInstalled';
}
