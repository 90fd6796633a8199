import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { useController } from '@/app/core/navigation/use_controller';
import { dismissKeyboard } from '@/app/core/utils/dismiss_keyboard';
import { AgreementLink } from '@/app/core/widgets/agreement_link';
import lock from '@/assets/images/lock_icon.svg?raw';
import mascot from '@/assets/images/pet/ic_mascot_peek.webp';
import phone from '@/assets/images/phone_icon.svg?raw';
import { LoginController } from '../controllers/login_controller';
import { AgreementCheckbox } from '../widgets/agreement_checkbox';
import { LoginInput } from '../widgets/login_input';
import css from './login_view.module.css';

export const LoginView = observer(function LoginView() {
  const login = useController(LoginController);
  const code = useRef<HTMLInputElement>(null);
  const sendCode = () => {
    // During the tap: later, phones wouldn't bring up the keyboard.
    code.current?.focus();
    // The next digits replace an earlier code, which would leave no room for them.
    code.current?.select();
    login.sendCode();
  };
  return (
    <div className={css.page} {...dismissKeyboard}>
      <Background />
      <form
        className={css.form}
        onSubmit={(event) => {
          event.preventDefault();
          login.login();
        }}
      >
        <h1>
          欢迎使用
          <br />
          澄屿坊
        </h1>
        <div className={css.phone}>
          <img className={css.mascot} src={mascot} alt="" />
          <LoginInput
            icon={phone}
            hint="请输入手机号"
            value={login.phoneText}
            onChange={login.enterPhone}
            autoComplete="tel"
          />
        </div>
        <div className={css.pair}>
          <LoginInput
            ref={code}
            icon={lock}
            hint="请输入验证码"
            value={login.codeText}
            onChange={login.enterCode}
            hasError={login.errorText !== ''}
            autoComplete="one-time-code"
          />
          <button
            type="button"
            className={`btn num ${css.send}`}
            disabled={!login.canSendCode}
            onClick={sendCode}
          >
            <SendCodeLabel />
          </button>
        </div>
        <p className={css.error} role="alert">
          {login.errorText}
        </p>
        <button type="submit" className={`btn wide ${css.login}`} disabled={!login.canLogin}>
          {login.isSubmitting ? <i className="spin" /> : <>登录 {arrow}</>}
        </button>
        {login.guestModeEnabled && (
          <button
            type="button"
            className={`btn wide ${css.guest}`}
            disabled={login.isSubmitting}
            onClick={login.loginAsGuest}
          >
            游客模式
          </button>
        )}
        <div className={css.agree}>
          <AgreementCheckbox
            label="接受免责声明"
            checked={login.disclaimerAccepted}
            onToggle={login.toggleDisclaimerAgreement}
          />
          <p>
            本APP不能代表医生诊断，请您在使用APP时，仔细阅读 <AgreementLink title="免责声明" /> 全部条款
          </p>
        </div>
        <div className={css.agree}>
          <AgreementCheckbox
            label="接受用户协议和隐私政策"
            checked={login.agreementAccepted}
            onToggle={login.toggleAgreement}
          />
          <p className="cut">
            <button type="button" className="reach" onClick={login.toggleAgreement}>
              同意澄屿坊
            </button>{' '}
            <AgreementLink title="用户协议" /> 与 <AgreementLink title="隐私政策" />
          </p>
        </div>
      </form>
    </div>
  );
});

const SendCodeLabel = observer(function SendCodeLabel() {
  const { isSendingCode, countdown } = useController(LoginController);
  if (isSendingCode) return <i className="spin" />;
  return countdown.left > 0 ? `${countdown.left}s` : '发送验证码';
});

const arrow = (
  <svg className={css.arrow} viewBox="0 0 24 24" aria-hidden="true">
    <path d="M4 12h15m-5 5.657L19.657 12L14 6.343" />
  </svg>
);

/** Two wide pale arcs over the top right corner. */
const Background = () => (
  <svg className={css.arcs} viewBox="0 0 375 812" preserveAspectRatio="xMinYMin slice" aria-hidden="true">
    <path d="M415.3 -32.8A167 113 0 0 1 101.5 -2.7A167 113 0 0 1 326.3 -153.9" />
    <path d="M370.7 200.0A83 109 0 0 1 320.6 2.4A83 109 0 0 1 447.1 128.0" />
  </svg>
);
