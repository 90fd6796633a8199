import { makeAutoObservable, observableRef } from 'mobx';
import { stopIfLeft } from '@/app/core/navigation/stop_if_left';
import { services } from '@/app/core/services';
import { once } from '@/app/core/utils/once';
import { offerAppUpdate } from '@/app/core/widgets/app_update_dialog';
import { toast } from '@/app/core/widgets/toast';
import type { AppUpdateCheck } from '@/app/data/models/app_update_check';
import { cancelMemberAccount, checkAppVersion } from '@/app/data/providers/settings';
import { ownPreferences } from '@/app/data/services/own_preferences';
import { TokenService } from '@/app/data/services/token_service';
import { UmengPushService } from '@/app/data/services/umeng_push_service';
import question from '@/assets/images/help_question.svg?raw';
import exit from '@/assets/images/log_out.svg?raw';
import { readAppInfo } from '@/platform/app_info';
import { clearableSize, clearCache } from '@/progressive_video_cache/cache_file_manager';
import { askSettings } from '../widgets/settings_confirm_dialog';

const megabytes = (bytes: number) => (bytes > 0 ? `${Math.max(0.1, bytes / 2 ** 20).toFixed(1)}M` : '0M');

export class SettingsCenterController {
  /** Size of the cached videos, in bytes. */
  private cacheSize = 0;
  private installedVersion = '';
  /** The newer version that the server has told of last. */
  private offer?: AppUpdateCheck = undefined;
  private isVersionChecked = false;

  constructor() {
    makeAutoObservable<this, 'offer'>(this, { offer: observableRef }, { autoBind: true });
  }

  onInit() {
    // An error isn't shown here: a tap on the row checks again and shows it.
    this.checkVersion().catch(() => {});
    this.measureCache();
  }

  get isPushEnabled() {
    return services.maybe(UmengPushService)?.pushEnabled ?? false;
  }

  togglePush = once(async () => {
    const push = services.maybe(UmengPushService);
    if (!push) return toast('推送服务暂未初始化');
    await push.setPushEnabled(!push.pushEnabled);
    if (push.pushEnabled && !push.isConfigured) toast('友盟推送参数未配置');
    else if (push.pushEnabled && push.isRefused) toast('请在手机的系统设置中允许“澄屿坊”发送通知');
    else toast(push.pushEnabled ? '已开启定向推送' : '已关闭定向推送');
  });

  get cacheText() {
    return megabytes(this.cacheSize);
  }

  clearCache = once(async () => {
    if (this.cacheSize === 0) return toast('暂无可清理缓存');
    const message = '清除缓存不会删除账号资料，确定清除吗？';
    if (!(await askSettings({ icon: question, title: '清除缓存', message, confirmText: '清除' }))) return;
    await clearCache();
    await this.measureCache();
    toast('缓存已清除');
  });

  private async measureCache() {
    this.cacheSize = await clearableSize().catch(() => 0);
  }

  get versionName() {
    return this.offer?.versionName.trim() || this.installedVersion;
  }

  get hasNewVersion() {
    return this.offer !== undefined;
  }

  get isNewestVersion() {
    return this.isVersionChecked && !this.offer;
  }

  showVersion = once(async () => {
    const checked = this.checkVersion().catch((error) => {
      if (!this.offer) throw error;
    });
    await stopIfLeft(checked);
    const { offer } = this;
    if (!offer) return toast('当前已是最新版本');
    await offerAppUpdate(offer);
  });

  private async checkVersion() {
    const { version, build } = await readAppInfo();
    this.installedVersion = version;
    const check = await checkAppVersion(build);
    this.offer = check?.needUpdate ? check : undefined;
    this.isVersionChecked = true;
  }

  logout = once(async () => {
    const message = '确定要退出当前账号吗？';
    if (await askSettings({ icon: exit, title: '退出登录', message, confirmText: '退出' }))
      await TokenService.to.logout();
  });

  cancelAccount = once(async () => {
    const message = '是否要注销账号，注销账号之后账号将无法登录';
    const isSure = await askSettings({
      icon: question,
      title: '注销账号',
      message,
      confirmText: '确定',
      danger: true,
    });
    if (!isSure) return;
    await cancelMemberAccount();
    ownPreferences.clear();
    toast('注销成功');
    await TokenService.to.logout();
  });
}
