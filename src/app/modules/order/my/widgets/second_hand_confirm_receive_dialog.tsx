import { nav } from '@/app/core/navigation/navigator';
import { DialogButtons } from '@/app/core/widgets/dialog_buttons';
import css from './second_hand_confirm_receive_dialog.module.css';

/** Asks whether the buyer has received the thing. If they confirm, the seller is paid. */
export const showSecondHandConfirmReceiveDialog = async () =>
  (await nav.dialog<boolean>((close) => (
    <div className={css.dialog}>
      <svg viewBox="0 0 24 24" aria-hidden="true">
        <path d="M4 8.2 12 4l8 4.2v7.6L12 20l-8-4.2zm0 0 8 4.1m0 0 8-4.1m-8 4.1V20M8 6.1l8 4.2" />
      </svg>
      <h2>确认收货</h2>
      <p>确认已收到该商品？</p>
      <small>确认后订单将完成交易，且无法撤销</small>
      <DialogButtons cancelText="再想想" confirmText="确认收货" close={close} />
    </div>
  ))) === true;
