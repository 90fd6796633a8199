import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { SmsCodeButton } from '@/app/core/widgets/button/sms_code_button';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { FormRow } from '@/app/core/widgets/element/form_row';
import { ScrollView } from '@/app/core/widgets/scroll_view';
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
  const { oldPassword, password, repeated, submit } = useController(SettingsPayPasswordController);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="修改密码" />
      <ScrollView className="grow">
        <section className={css.card}>
          <FormRow label="旧密码">
            <DigitField hint="请输入旧密码" controller={oldPassword} />
          </FormRow>
          <FormRow label="新密码">
            <DigitField hint="请输入新密码(6位数字)" controller={password} />
          </FormRow>
          <FormRow label="确认密码">
            <DigitField hint="请再次输入密码" controller={repeated} />
          </FormRow>
        </section>
      </ScrollView>
      <BottomBtn text="保存" onTap={submit} />
    </div>
  );
}

function ForgottenPassword() {
  const form = useController(SettingsPayPasswordController);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="忘记密码" />
      <ScrollView className="grow">
        <section className={css.card}>
          <FormRow label="手机号">
            <DigitField kind="phone" hint="请输入手机号" controller={form.phone} />
          </FormRow>
          <FormRow label="验证码">
            <DigitField kind="code" hint="请输入验证码" controller={form.code} />
            <SmsCodeButton code={form.smsCode} />
          </FormRow>
          <FormRow label="新密码">
            <DigitField hint="新密码6位数字" controller={form.password} />
          </FormRow>
          <FormRow label="确认密码">
            <DigitField hint="请再次输入密码" controller={form.repeated} />
          </FormRow>
        </section>
      </ScrollView>
      <BottomBtn text="完成修改" onTap={form.submit} />
    </div>
  );
}
