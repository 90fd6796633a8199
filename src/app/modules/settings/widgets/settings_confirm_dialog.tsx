import { nav } from '@/app/core/navigation/navigator';
import { DialogButtons } from '@/app/core/widgets/dialog_buttons';
import { Icon } from '@/app/core/widgets/icon';
import css from './settings_confirm_dialog.module.css';

interface Question {
  icon: string;
  title: string;
  message: string;
  confirmText: string;
  /** Makes the confirm button red, for what can't be undone. */
  danger?: boolean;
}

/** Asks before something that concerns the whole account or phone. Completes with true only for a yes. */
export async function askSettings({ icon, title, message, confirmText, danger }: Question): Promise<boolean> {
  const answer = await nav.dialog<boolean>((close) => (
    <div className={css.dialog}>
      <Icon svg={icon} color="#2a9d93" />
      <h2>{title}</h2>
      <p>{message}</p>
      <DialogButtons confirmText={confirmText} danger={danger} close={close} />
    </div>
  ));
  return answer === true;
}
