import { observer } from 'mobx-react-lite';
import type { SmsCode } from '@/app/core/utils/sms_code';
import css from './buttons.module.css';
import { PrimaryBtn } from './primary_btn';

/** Beside the field for the code. */
export const SmsCodeButton = observer(function SmsCodeButton({ code }: { code: SmsCode }) {
  const { left } = code.countdown;
  return (
    <div className={`num ${css.code}`}>
      <PrimaryBtn
        size="smiddle"
        text={left > 0 ? `${left}s后重发` : '获取验证码'}
        onTap={left > 0 ? undefined : code.send}
      />
    </div>
  );
});
