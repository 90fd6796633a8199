import { makeAutoObservable } from 'mobx';
import type { Controller } from '@/app/core/navigation/entry';
import { Failure, Unanswered } from '@/app/core/utils/failure';
import { once } from '@/app/core/utils/once';
import { SmsCode } from '@/app/core/utils/sms_code';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { toast } from '@/app/core/widgets/toast';
import { changePhone, sendChangePhoneCode } from '@/app/data/providers/settings';
import { phoneNumberAdvice, TokenService } from '@/app/data/services/token_service';

/** Binds another phone number to the account, which then asks for a new sign-in. */
export class SettingsChangePhoneVerifyController implements Controller {
  readonly phone = new TextController();
  readonly code = new TextController();
  readonly smsCode = new SmsCode(this.code, async () => {
    if (this.phone.text.length !== 11) throw new Failure('输入的手机号错误，请重新输入');
    await sendChangePhoneCode(this.phone.text);
  });

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  onClose() {
    this.smsCode.countdown.stop();
  }

  submit = once(async () => {
    const [phone, code] = [this.phone.text, this.code.text];
    if (phone.length !== 11 || code.length !== 6) return toast('输入的手机号或验证码错误，请重新输入');
    const tokens = TokenService.to;
    const wasInDoubt = tokens.mayHaveNewPhone;
    // Noted before the request, as the phone may close the app before the response arrives.
    await tokens.noteNewPhone(true);
    await changePhone(code, phone).catch((error) => {
      // The change may have been made. A retry would then fail, as the code has been used.
      if (error instanceof Unanswered)
        throw new Failure(`网络中断，手机号可能已经更换，请退出后${phoneNumberAdvice}`);
      tokens.noteNewPhone(wasInDoubt);
      throw error;
    });
    await tokens.logout();
    toast('修改成功，请重新登录');
  });
}
