import type { ReactNode } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import css from './confirm_dialog.module.css';
import { DialogButtons } from './dialog_buttons';

export interface Question {
  title?: string;
  message: ReactNode;
  confirmText?: string;
  cancelText?: string;
  /** The yes is red: something is lost with it. */
  danger?: boolean;
  /** Somebody's finger still lies on the screen when it comes: a tap beside it answers nothing. */
  insists?: boolean;
  /** Others ask, whenever they like, and not somebody's last tap. */
  sudden?: boolean;
}

/** Asks before something that can't be taken back. Completes with true only for a yes. */
export async function askConfirm(question: Question): Promise<boolean> {
  const { title = '温馨提示', message, confirmText = '确定', cancelText = '取消' } = question;
  const { danger, insists, sudden } = question;
  const answer = await nav.dialog<boolean>(
    (close) => (
      <div className={`${css.dialog} ${sudden ? 'sudden' : ''}`}>
        <h2>{title}</h2>
        <p>{message}</p>
        <DialogButtons cancelText={cancelText} confirmText={confirmText} danger={danger} close={close} />
      </div>
    ),
    insists ? { beside: 'stays' } : undefined,
  );
  return answer === true;
}
