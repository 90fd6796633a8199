import type { Close } from '@/app/core/navigation/navigator';
import css from './dialog_buttons.module.css';

interface Props {
  cancelText?: string;
  confirmText: string;
  /** Makes the confirm button red, for actions that can't be undone. */
  danger?: boolean;
  close: Close<boolean>;
}

/** The cancel and confirm buttons of a dialog. They close it with false or true. */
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
