import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { SettingsPayPasswordController } from '../controllers/settings_pay_password_controller';
import css from './settings_pay_password_view.module.css';

export const SettingsPayPasswordView = observer(function SettingsPayPasswordView() {
  const form = useController(SettingsPayPasswordController);
  return (
    <div className="screen">
      <CommonAppBar title="支付密码设置" />
      <div className={`grow ${css.form}`}>
        <h2>设置支付密码</h2>
        <p>请设置6位支付密码</p>
        <Field hint="请输入支付密码" value={form.password} onType={(text) => (form.password = text)} />
        <Field hint="请再次输入支付密码" value={form.repeated} onType={(text) => (form.repeated = text)} />
        <p role="alert" className={css.error}>
          {form.errorText}
        </p>
        <PrimaryBtn size="big" text="确认" onTap={form.submit} />
      </div>
    </div>
  );
});

const Field = ({ hint, value, onType }: { hint: string; value: string; onType: (text: string) => void }) => (
  <input
    type="password"
    inputMode="numeric"
    autoComplete="off"
    aria-label={hint}
    placeholder={hint}
    value={value}
    onChange={({ target }) => onType(target.value.replace(/\D/g, '').slice(0, 6))}
  />
);
