import { makeAutoObservable } from 'mobx';
import { services } from '@/app/core/services';
import { clock, wait, withTimeout } from '@/platform/clock';
import { preferences } from '@/platform/preferences';
import { push } from '@/platform/push';
import { settings } from '@/settings';
import { LoggerService, type LogLevel } from './logger_service';

const enabledKey = 'umeng_push_enabled';
const tokenKey = 'umeng_push_device_token';
const channel = 'AppStore';

function log(message: string, level: LogLevel = 'info', error?: unknown) {
  const stackTrace = error instanceof Error ? error.stack : undefined;
  services.maybe(LoggerService)?.log(message, level, { tag: 'UmengPush', error, stackTrace });
}

/** The resident's switch for pushes, and the device token under which the server reaches this phone. */
export class UmengPushService {
  pushEnabled = preferences.get(enabledKey) !== 'false';
  deviceToken = preferences.get(tokenKey)?.trim() ?? '';
  /** The phone doesn't allow the app to show notifications, whatever `pushEnabled` says. */
  isRefused = false;

  #push: typeof push;
  #registered = false;
  #started?: Promise<this>;

  constructor(port = push) {
    this.#push = port;
    makeAutoObservable(this);
  }

  static get to() {
    return services.find(UmengPushService);
  }

  get isConfigured() {
    return Boolean(this.#push && settings.pushAndroidKey.trim() && settings.pushMessageSecret.trim());
  }

  init(): Promise<this> {
    this.#started ??= this.start();
    return this.#started;
  }

  /** Never fails: pushes are an extra, and the next call tries again. */
  async register() {
    if (!this.#push || !this.isConfigured) {
      log('友盟推送未配置 AppKey/MessageSecret，已跳过初始化', 'warning');
      return;
    }
    try {
      log(`开始注册推送: platform=android, channel=${channel}`);
      let permission = await this.#push.checkPermission();
      if (permission !== 'granted' && permission !== 'denied')
        permission = await this.#push.requestPermission();
      this.isRefused = permission === 'denied';
      await this.#push.register({
        androidKey: settings.pushAndroidKey,
        iosKey: settings.pushIosKey,
        messageSecret: settings.pushMessageSecret,
        channel,
      });
      this.#registered = true;
      log('友盟推送 register 调用完成');
      await this.refreshRegisteredId();
      for (const seconds of [1, 3, 8])
        clock.after(seconds * 1000, () => {
          if (this.pushEnabled) this.refreshRegisteredId();
        });
    } catch (error) {
      log('友盟推送初始化失败', 'error', error);
    }
  }

  async setPushEnabled(enabled: boolean) {
    this.pushEnabled = enabled;
    await preferences.set(enabledKey, String(enabled));
    if (enabled) await this.register();
    await this.applySwitch();
  }

  /** For the sign-in: the device token, or "" when there is none within four seconds. */
  async resolveDeviceToken(): Promise<string> {
    if (!this.deviceToken) await withTimeout(4000, this.awaitToken()).catch(() => undefined);
    return this.deviceToken;
  }

  private async start() {
    this.#push?.on('deviceToken', (token) => this.saveDeviceToken(token));
    this.#push?.on('message', () => log('友盟透传消息'));
    this.#push?.on('notificationReceived', () => log('友盟通知到达'));
    this.#push?.on('notificationOpened', () => log('友盟通知点击'));
    if (this.pushEnabled) await this.register();
    else await this.applySwitch();
    return this;
  }

  private async awaitToken() {
    await this.init();
    if (!this.#registered && this.pushEnabled) await this.register();
    for (let attempt = 0; attempt < 6 && this.#registered && !this.deviceToken; attempt++) {
      await wait(500);
      await this.refreshRegisteredId();
    }
  }

  private async refreshRegisteredId() {
    try {
      const id = await this.#push?.registeredId();
      if (id) this.saveDeviceToken(id);
      else log('友盟推送 registeredId/deviceToken 暂为空', 'warning');
    } catch (error) {
      log('获取友盟推送 deviceToken 失败', 'warning', error);
    }
  }

  private saveDeviceToken(token: string) {
    if (!token.trim()) return;
    this.deviceToken = token.trim();
    preferences.set(tokenKey, this.deviceToken);
    log('友盟推送 registeredId/deviceToken 已获取');
  }

  private async applySwitch() {
    if (!this.isConfigured) return;
    try {
      await this.#push?.setEnabled(this.pushEnabled);
    } catch (error) {
      log(this.pushEnabled ? '开启友盟推送失败' : '关闭友盟推送失败', 'error', error);
    }
  }
}
