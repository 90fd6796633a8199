import { observer } from 'mobx-react-lite';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { maskPhoneNumber } from '@/app/core/utils/phone_number';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Icon } from '@/app/core/widgets/icon';
import { TokenService } from '@/app/data/services/token_service';
import phoneIcon from '@/assets/images/phone_icon.svg?raw';
import { SettingsChangePhoneVerifyController } from '../controllers/settings_change_phone_verify_controller';
import { DigitField } from '../widgets/digit_field';
import css from './settings_change_phone_view.module.css';

export const SettingsChangePhoneView = observer(function SettingsChangePhoneView() {
  const phone = TokenService.to.userInfo?.phone.trim() ?? '';
  return (
    <div className="screen">
      <CommonAppBar title="更换手机号" />
      <div className={`grow ${css.bound}`}>
        <Icon svg={phoneIcon} color="var(--teal-settings)" />
        <p className="num">您绑定的手机号为 {maskPhoneNumber(phone)}</p>
        <PrimaryBtn size="big" text="立即更换" onTap={() => nav.push('/settings/change-phone/verify')} />
      </div>
    </div>
  );
});

export function SettingsChangePhoneVerifyView() {
  const { phone, code, submit } = useController(SettingsChangePhoneVerifyController);
  return (
    <div className="screen">
      <CommonAppBar title="验证手机号码" />
      <p className={css.notice}>更换手机号后，下次登录可使用新手机号登录</p>
      <div className={`grow ${css.form}`}>
        <div>
          +86
          <DigitField kind="phone" hint="请输入手机号" controller={phone} />
        </div>
        <div>
          <DigitField kind="code" hint="请输入验证码" controller={code} />
          <AskForCode />
        </div>
        <PrimaryBtn size="big" text="确认" onTap={submit} />
      </div>
    </div>
  );
}

const AskForCode = observer(function AskForCode() {
  const { countdown, send } = useController(SettingsChangePhoneVerifyController).smsCode;
  const { left } = countdown;
  return (
    <button type="button" className="num reach" disabled={left > 0} onClick={() => send()}>
      {left > 0 ? `${left}s` : '获取验证码'}
    </button>
  );
});
