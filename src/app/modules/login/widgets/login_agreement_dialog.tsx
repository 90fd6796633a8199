import type { Close } from '@/app/core/navigation/navigator';
import { AgreementLink } from '@/app/core/widgets/agreement_link';
import { DialogButtons } from '@/app/core/widgets/dialog_buttons';
import css from './login_agreement_dialog.module.css';

/** Closes with true when the resident accepts all three. */
export const LoginAgreementDialog = ({ close }: { close: Close<boolean> }) => (
  <div className={css.dialog}>
    <h2>温馨提示</h2>
    <p>
      请阅读并同意
      <AgreementLink title="免责声明" />
      、
      <AgreementLink title="用户协议" />
      和
      <AgreementLink title="隐私政策" />
      后进行登录
    </p>
    <DialogButtons cancelText="取消关闭" confirmText="已阅读并同意" close={close} />
  </div>
);
