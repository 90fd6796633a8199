import { makeAutoObservable } from 'mobx';
import { handleError } from '@/app/core/handle_error';
import type { Controller, Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { openHome } from '@/app/core/navigation/open_home';
import { services } from '@/app/core/services';
import { BehaviorReporter } from '@/app/core/utils/behavior_reporter';
import { Countdown } from '@/app/core/utils/countdown';
import { DeviceIdUtils } from '@/app/core/utils/device_id_utils';
import { Failure, failureText, Unanswered } from '@/app/core/utils/failure';
import { isDigitTooMany, isPhoneNumber, typedPhoneNumber } from '@/app/core/utils/phone_number';
import { signSmsRequest } from '@/app/core/utils/sms_signature';
import { digitsIn } from '@/app/core/utils/typed_text';
import { loginByMobile, sendLoginCode } from '@/app/data/providers/auth';
import { AppBootstrapService } from '@/app/data/services/app_bootstrap_service';
import { DictionaryService } from '@/app/data/services/dictionary_service';
import { TokenService } from '@/app/data/services/token_service';
import { UmengPushService } from '@/app/data/services/umeng_push_service';
import { settings } from '@/settings';
import { LoginAgreementDialog } from '../widgets/login_agreement_dialog';

const isCode = (text: string) => /^\d{6}$/.test(text);

export class LoginController implements Controller {
  phoneText = '';
  codeText = '';
  isSendingCode = false;
  /** Seconds until another code may be asked for. */
  readonly countdown = new Countdown();
  isSubmitting = false;
  disclaimerAccepted = false;
  agreementAccepted = false;
  errorText = '';
  /** The code of a sign-in that got no response. The server accepts each code once, and may have used up this one. */
  private unansweredCode = '';
  readonly guestModeEnabled = Boolean(settings.guestPhone && settings.guestCode);

  constructor(private readonly entry: Entry) {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  get canSendCode() {
    return isPhoneNumber(this.phoneText) && !this.isSendingCode && this.countdown.left === 0;
  }

  get canLogin() {
    return isPhoneNumber(this.phoneText) && isCode(this.codeText) && !this.isSubmitting;
  }

  enterPhone(text: string) {
    if (!isDigitTooMany(this.phoneText, text)) this.phoneText = typedPhoneNumber(text);
    this.errorText = '';
  }

  enterCode(text: string) {
    this.codeText = digitsIn(text).slice(0, 6);
    this.errorText = '';
  }

  toggleDisclaimerAgreement() {
    this.disclaimerAccepted = !this.disclaimerAccepted;
  }

  toggleAgreement() {
    this.agreementAccepted = !this.agreementAccepted;
  }

  async sendCode() {
    if (!this.canSendCode) return;
    this.isSendingCode = true;
    this.errorText = '';
    try {
      const { signature, timestamp } = signSmsRequest(this.phoneText);
      await sendLoginCode(this.phoneText, signature, timestamp);
      this.countdown.start(60);
    } catch (error) {
      this.errorText = failureText(error);
    } finally {
      this.isSendingCode = false;
    }
  }

  async login() {
    if (!this.canLogin) return;
    const { phoneText, codeText } = this;
    if (await this.confirmAgreements()) await this.signIn(codeText, phoneText, 'sms');
  }

  async loginAsGuest() {
    this.disclaimerAccepted = this.agreementAccepted = true;
    await this.signIn(settings.guestCode, settings.guestPhone, 'guest');
  }

  onClose() {
    this.countdown.stop();
  }

  private async confirmAgreements(): Promise<boolean> {
    if (this.disclaimerAccepted && this.agreementAccepted) return true;
    const accepted = await nav.dialog<boolean>((close) => <LoginAgreementDialog close={close} />, {
      dismissible: false,
    });
    if (accepted) this.disclaimerAccepted = this.agreementAccepted = true;
    return accepted ?? false;
  }

  private async signIn(code: string, phone: string, method: 'sms' | 'guest') {
    if (this.isSubmitting) return;
    this.isSubmitting = true;
    this.errorText = '';
    try {
      const isNew = await authenticate(code, phone, method);
      if (this.entry.isOpen) openHome(isNew);
    } catch (error) {
      this.errorText = this.reasonFor(error, code);
      if (error instanceof Unanswered) this.unansweredCode = code;
    } finally {
      this.isSubmitting = false;
    }
  }

  /** Why a sign-in with this code has failed, in words for the resident. */
  private reasonFor(error: unknown, code: string): string {
    if (!(error instanceof Failure)) {
      handleError(error);
      return '登录失败，请重试';
    }
    const isUsed = code === this.unansweredCode && error.message.includes('验证码');
    return isUsed ? '验证码可能已在上次登录时用掉，请重新获取' : error.message;
  }
}

/** Signs the resident in and stores who they are. Resolves with whether they are new. */
async function authenticate(code: string, phone: string, method: 'sms' | 'guest'): Promise<boolean> {
  // Started first: if that fails, the code hasn't been used up yet.
  await AppBootstrapService.ensureStarted();
  const deviceId = await DeviceIdUtils.getDeviceId();
  const deviceToken = await services.maybe(UmengPushService)?.resolveDeviceToken();
  const { token, user, newUser } = await loginByMobile(code, deviceId, deviceToken ?? '', phone);
  if (!token) throw new Failure('登录失败，接口未返回token');
  // The code has verified the typed number, so it takes precedence.
  user.phone = phone || user.phone;
  const tokens = TokenService.to;
  await tokens.saveToken(token);
  await tokens.saveUserInfo(user);
  await tokens.saveProfilePending(newUser, user.userId);
  BehaviorReporter.instance.reportLoginSuccess(deviceId, method, user.userId);
  services.maybe(DictionaryService)?.refreshAfterLogin();
  return newUser;
}
