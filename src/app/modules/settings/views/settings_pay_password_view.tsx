import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { useController } from '@/app/core/navigation/use_controller';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { SmsCodeButton } from '@/app/core/widgets/button/sms_code_button';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Icon } from '@/app/core/widgets/icon';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import shield from '@/assets/images/lock_icon.svg?raw';
import lock from '@/assets/images/password_icon.svg?raw';
import phoneIcon from '@/assets/images/phone_icon.svg?raw';
import { SettingsPayPasswordController } from '../controllers/settings_pay_password_controller';
import { DigitField } from '../widgets/digit_field';
import css from './settings_pay_password_view.module.css';

export const SettingsPayPasswordView = () => {
  const { mode } = useController(SettingsPayPasswordController);
  if (mode === 'set') return <FirstPassword />;
  return mode === 'modify' ? <AnotherPassword /> : <ForgottenPassword />;
};

const FirstPassword = observer(function FirstPassword() {
  const { password, repeated, errorText, submit } = useController(SettingsPayPasswordController);
  return (
    <div className="screen">
      <CommonAppBar title="支付密码设置" />
      <div className={`grow ${css.first}`}>
        <h2>设置支付密码</h2>
        <p>请设置6位支付密码</p>
        <DigitField hint="请输入支付密码" controller={password} />
        <DigitField hint="请再次输入支付密码" controller={repeated} />
        <p role="alert" className={css.error}>
          {errorText}
        </p>
        <PrimaryBtn size="big" text="确认" onTap={submit} />
      </div>
    </div>
  );
});

function AnotherPassword() {
  const { oldPassword, password, repeated } = useController(SettingsPayPasswordController);
  return (
    <Form title="修改密码" submitText="保存">
      <Line icon={lock}>
        <DigitField hint="请输入旧密码" controller={oldPassword} />
      </Line>
      <Line icon={lock}>
        <DigitField hint="请输入新密码(6位数字)" controller={password} />
      </Line>
      <Line icon={lock}>
        <DigitField hint="请再次输入密码" controller={repeated} />
      </Line>
    </Form>
  );
}

function ForgottenPassword() {
  const { phone, code, smsCode, password, repeated } = useController(SettingsPayPasswordController);
  return (
    <Form title="忘记密码" submitText="完成修改">
      <Line icon={phoneIcon}>
        <DigitField kind="phone" hint="请输入手机号" controller={phone} />
        <SmsCodeButton code={smsCode} />
      </Line>
      <Line icon={shield}>
        <DigitField kind="code" hint="请输入验证码" controller={code} />
      </Line>
      <Line icon={lock}>
        <DigitField hint="新密码6位数字" controller={password} />
      </Line>
      <Line icon={lock}>
        <DigitField hint="请再次输入密码" controller={repeated} />
      </Line>
    </Form>
  );
}

interface FormProps {
  title: string;
  submitText: string;
  children: ReactNode;
}

function Form({ title, submitText, children }: FormProps) {
  const { submit } = useController(SettingsPayPasswordController);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title={title} />
      <ScrollView className="grow">
        <section className={css.group}>{children}</section>
        <div className={css.save}>
          <PrimaryBtn size="big" text={submitText} onTap={submit} />
        </div>
      </ScrollView>
    </div>
  );
}

const Line = ({ icon, children }: { icon: string; children: ReactNode }) => (
  <div className={css.line}>
    <Icon svg={icon} size={20} />
    {children}
  </div>
);
