import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { type Close, nav } from '@/app/core/navigation/navigator';
import { countCharacters } from '@/app/core/utils/characters';
import { Failure } from '@/app/core/utils/failure';
import { once } from '@/app/core/utils/once';
import { OwnDraft } from '@/app/data/services/own_draft';
import { PrimaryBtn } from './button/primary_btn';
import dialog from './confirm_dialog.module.css';
import { TextController } from './element/text_controller';
import { TextField, type TextFieldProps } from './element/text_field';
import css from './text_dialog.module.css';

interface Question {
  title: string;
  /** What the answer leads to. */
  message?: string;
  /** What stands there at first. */
  text?: string;
  hint?: string;
  maxLength: number;
  /** More than one makes room for as many. */
  lines?: number;
  keyboardType?: TextFieldProps['keyboardType'];
  /** The answer may be empty. */
  optional?: boolean;
  /** What the button says to an empty answer; without it, the button waits for one. */
  emptyText?: string;
  confirmText?: string;
  /** Under which the phone keeps what is typed, where `save` leaves the app. */
  draft?: string;
  /** Runs before the dialog closes. When it fails, the dialog says why and keeps the text. */
  save?: (text: string) => Promise<unknown>;
}

/** Asks for a line or a few. Completes with the text, without blanks around it; with nothing when it is cancelled. */
export const askText = (question: Question): Promise<string | undefined> =>
  nav.dialog<string>((close) => <TextDialog question={question} close={close} />);

interface Props {
  question: Question;
  close: Close<string>;
}

const TextDialog = observer(function TextDialog({ question, close }: Props) {
  const {
    title,
    text = '',
    hint = '请输入',
    maxLength,
    lines = 1,
    optional,
    emptyText,
    confirmText = '确定',
  } = question;
  const [field] = useState(() => new TextController(text));
  const [reason, setReason] = useState('');
  const input = useRef<HTMLElement>(null);
  const [confirm] = useState(() =>
    once(async () => {
      const answer = field.text.trim();
      setReason('');
      if (!answer && emptyText) throw new Failure(emptyText);
      await question.save?.(answer);
      close(answer);
    }, setReason),
  );
  const canConfirm = optional || emptyText !== undefined || field.text.trim() !== '';

  useEffect(() => {
    input.current?.focus({ preventScroll: true });
    const overlay = nav.top;
    if (question.draft) new OwnDraft(question.draft, overlay).keep(field);
    // A tap beside the dialog, or the back key, must not throw away what was typed.
    if (overlay) overlay.onBack = () => field.text === text && !confirm.isRunning;
  }, [field, text, confirm, question.draft]);

  return (
    <div className={dialog.dialog}>
      <h2>{title}</h2>
      {question.message && <p>{question.message}</p>}
      <div className={css.field} data-lines={lines > 1 || undefined} data-wrong={reason !== '' || undefined}>
        <TextField
          controller={field}
          focusNode={input}
          hintText={hint}
          label={title}
          isWrong={reason !== ''}
          maxLength={maxLength}
          keyboardType={question.keyboardType}
          lines={lines}
          readOnly={confirm.isRunning}
          onSubmitted={canConfirm ? confirm : undefined}
        />
        <span className="num">{`${countCharacters(field.text)}/${maxLength}`}</span>
      </div>
      <p className={css.reason} role="alert">
        {reason}
      </p>
      <footer className={css.buttons}>
        <PrimaryBtn text="取消" size="big" look="quiet" onTap={() => close()} />
        <PrimaryBtn text={confirmText} size="big" onTap={canConfirm ? confirm : undefined} />
      </footer>
    </div>
  );
});
