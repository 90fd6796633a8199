import type { Close } from '@/app/core/navigation/navigator';
import css from './dialog_buttons.module.css';

interface Props {
  cancelText?: string;
  confirmText: string;
  /** Red, for what can't be taken back. */
  danger?: boolean;
  close: Close<boolean>;
}

/** The two ways out of a dialog: it completes with false, or with true. */
export const DialogButtons = ({ cancelText = '取消', confirmText, danger, close }: Props) => (
  <footer className={css.buttons}>
    <button type="button" className="btn quiet" onClick={() => close(false)}>
      {cancelText}
    </button>
    <button type="button" className={danger ? 'btn danger' : 'btn'} onClick={() => close(true)}>
      {confirmText}
    </button>
  </footer>
);
