import { observer } from 'mobx-react-lite';
import type { SmsCode } from '@/app/core/utils/sms_code';
import css from './buttons.module.css';
import { PrimaryBtn } from './primary_btn';

interface Props {
  code: SmsCode;
  text?: string;
}

/** Requests a code by SMS, and counts down until the next request is allowed. */
export const SmsCodeButton = observer(function SmsCodeButton({ code, text = '获取验证码' }: Props) {
  const { left } = code.countdown;
  return (
    <div className={`num ${css.code}`}>
      <PrimaryBtn
        size="low"
        text={left > 0 ? `${left}s后重发` : text}
        onTap={left > 0 ? undefined : code.send}
      />
    </div>
  );
});
