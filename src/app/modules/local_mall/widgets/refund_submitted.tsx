import { nav } from '@/app/core/navigation/navigator';
import { DoneMark } from './done_mark';
import css from './mall_product_pay_success.module.css';

export const showRefundSubmitted = () =>
  nav.dialog((close) => (
    <div className={css.paid}>
      <DoneMark />
      <h2>退款提交提交成功</h2>
      <p>退款将会在商家同意退款后24小时之内到账</p>
      <button type="button" className="btn wide" onClick={() => close()}>
        确定
      </button>
    </div>
  ));
