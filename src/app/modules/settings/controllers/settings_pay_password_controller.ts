import { makeAutoObservable } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { once } from '@/app/core/utils/once';
import { setPayPassword } from '@/app/data/providers/settings';

/** The first pay password of a resident. It lives in the two fields only. */
export class SettingsPayPasswordController {
  password = '';
  repeated = '';
  errorText = '';

  constructor(private readonly entry: Entry<'/settings/pay-password'>) {
    makeAutoObservable<this, 'entry'>(this, { entry: false }, { autoBind: true });
  }

  submit = once(async () => {
    const { password, repeated } = this;
    if (![password, repeated].every((text) => /^\d{6}$/.test(text))) this.errorText = '请输入6位支付密码';
    else if (password !== repeated) this.errorText = '两次密码输入不一致';
    else {
      this.errorText = '';
      await setPayPassword(password);
      this.entry.close(true);
    }
  });
}
