import { makeAutoObservable } from 'mobx';
import type { Controller, Entry } from '@/app/core/navigation/entry';
import { Failure, Unanswered } from '@/app/core/utils/failure';
import { once } from '@/app/core/utils/once';
import { isPhoneNumber, maskPhoneNumber } from '@/app/core/utils/phone_number';
import { SmsCode } from '@/app/core/utils/sms_code';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { toast } from '@/app/core/widgets/toast';
import {
  forgetPayPassword,
  isPayPasswordSet,
  modifyPayPassword,
  sendPayPasswordCode,
  setPayPassword,
} from '@/app/data/providers/settings';
import { TokenService } from '@/app/data/services/token_service';

/** What each page does. */
const modes = {
  '/settings/pay-password': 'set',
  '/settings/pay-password/modify': 'modify',
  '/settings/pay-password/forget': 'forget',
} as const;

const firstOf = (...checks: [isWrong: boolean, reason: string][]) => checks.find(([isWrong]) => isWrong)?.[1];

/** Sets, changes or resets the pay password. Passwords are only held in the fields and never stored. */
export class SettingsPayPasswordController implements Controller {
  readonly oldPassword = new TextController();
  readonly password = new TextController();
  readonly repeated = new TextController();
  readonly phone = new TextController();
  readonly code = new TextController();
  readonly smsCode = new SmsCode(this.code, () => this.sendCode());
  /** The error shown on the page that sets the first password. The other pages show theirs as a toast. */
  errorText = '';
  readonly mode;
  private readonly ownPhone = TokenService.to.userInfo?.phone.trim() ?? '';

  constructor(private readonly entry: Entry<keyof typeof modes>) {
    this.mode = modes[entry.name as keyof typeof modes];
    if (isPhoneNumber(this.ownPhone)) this.phone.text = maskPhoneNumber(this.ownPhone);
    makeAutoObservable(this, {}, { autoBind: true });
  }

  onClose() {
    this.smsCode.countdown.stop();
  }

  submit = once(async () => {
    const { problem = '' } = this;
    const isFirst = this.mode === 'set';
    if (isFirst) this.errorText = problem;
    else if (problem) toast(problem);
    if (problem) return;
    await this.send();
    if (!isFirst) toast('修改成功');
    this.entry.close(true);
  });

  /** The typed number, or the resident's own while the field shows it masked. */
  private get typedPhone() {
    return this.phone.text.includes('*') ? this.ownPhone : this.phone.text;
  }

  private get problem(): string | undefined {
    const [old, password, repeated] = [this.oldPassword.text, this.password.text, this.repeated.text];
    if (this.mode === 'set') {
      return firstOf(
        [password.length !== 6 || repeated.length !== 6, '请输入6位支付密码'],
        [password !== repeated, '两次密码输入不一致'],
      );
    }
    if (this.mode === 'modify') {
      return firstOf(
        [!old, '请输入旧密码'],
        [old.length !== 6, '旧密码应为6位'],
        [!password, '请输入新密码'],
        [password.length !== 6, '新密码应为6位'],
        [!repeated, '请再次输入新密码'],
        [password !== repeated, '2次密码输入不一致'],
      );
    }
    return firstOf(
      [!this.typedPhone, '请输入手机号'],
      [!isPhoneNumber(this.typedPhone), '联系电话输入有误'],
      [!this.code.text, '请输入验证码'],
      [this.code.text.length !== 6, '验证码应为6位'],
      [!this.smsCode.isSent, '请点击按钮获取验证码'],
      [!password, '请输入密码'],
      [password.length !== 6, '密码应为6位'],
      [!repeated, '请再次输入密码'],
      [password !== repeated, '2次密码输入不一致'],
    );
  }

  private async send() {
    const { mode, password, oldPassword, code, typedPhone } = this;
    try {
      if (mode === 'set') await setPayPassword(password.text);
      else if (mode === 'modify') await modifyPayPassword(password.text, oldPassword.text);
      else await forgetPayPassword(code.text, password.text, typedPhone);
    } catch (error) {
      if (!(error instanceof Unanswered)) throw error;
      // The change may have been made. A retry would then fail: there already is a password, the old one is wrong, or
      // the code has been used.
      if (mode !== 'set') throw new Failure('网络中断，新密码可能已经生效，请先用新密码试试');
      if (!(await isPayPasswordSet())) throw error;
    }
  }

  private async sendCode() {
    if (!isPhoneNumber(this.typedPhone))
      throw new Failure(this.typedPhone ? '联系电话输入有误' : '请填写联系电话');
    await sendPayPasswordCode(this.typedPhone);
    toast('发送成功');
  }
}
