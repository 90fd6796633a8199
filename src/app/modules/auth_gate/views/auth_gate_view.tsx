import splash from '@/assets/brand/splash.svg';
import css from './auth_gate_view.module.css';

export function AuthGateView() {
  return (
    <div className={css.gate}>
      <img className={css.splash} src={splash} alt="澄屿坊" />
      <p className={css.wait}>
        <i className="spin" />
        正在加载中...
      </p>
    </div>
  );
}
