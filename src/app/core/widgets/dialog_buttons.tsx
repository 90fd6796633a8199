import type { Close } from '@/app/core/navigation/navigator';
import css from './dialog_buttons.module.css';

interface Props {
  cancelText?: string;
  confirmText: string;
  close: Close<boolean>;
}

/** The two ways out of a dialog: it completes with false, or with true. */
export const DialogButtons = ({ cancelText = '取消', confirmText, close }: Props) => (
  <footer className={css.buttons}>
    <button type="button" className="btn quiet" onClick={() => close(false)}>
      {cancelText}
    </button>
    <button type="button" className="btn" onClick={() => close(true)}>
      {confirmText}
    </button>
  </footer>
);
