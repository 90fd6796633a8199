import type { ReactNode } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import css from './confirm_dialog.module.css';
import { DialogButtons } from './dialog_buttons';

export interface Question {
  title?: string;
  message: ReactNode;
  confirmText?: string;
  cancelText?: string;
  /** Makes the confirm button red, for actions that can't be undone. */
  danger?: boolean;
  /** A tap beside the dialog doesn't close it. For dialogs that open while a finger is still down. */
  ignoresOutsideTap?: boolean;
  /**
   * The dialog opens without a tap, for example when a web page requests the camera. Its buttons appear a second later,
   * so that a tap or key meant for the page doesn't answer it.
   */
  delaysButtons?: boolean;
}

/** Asks the resident to confirm an action. Resolves with true only if they do. */
export async function askConfirm(question: Question): Promise<boolean> {
  const { title = '温馨提示', message, confirmText = '确定', cancelText = '取消' } = question;
  const { danger, ignoresOutsideTap, delaysButtons } = question;
  const answer = await nav.dialog<boolean>(
    (close) => (
      <div className={`${css.dialog} ${delaysButtons ? 'delayed-buttons' : ''}`}>
        <h2>{title}</h2>
        <p>{message}</p>
        <DialogButtons cancelText={cancelText} confirmText={confirmText} danger={danger} close={close} />
      </div>
    ),
    ignoresOutsideTap ? { outsideTap: 'stays' } : undefined,
  );
  return answer === true;
}
