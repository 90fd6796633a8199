import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { type Close, nav } from '@/app/core/navigation/navigator';
import { countCharacters } from '@/app/core/utils/characters';
import { Failure } from '@/app/core/utils/failure';
import { once } from '@/app/core/utils/once';
import { OwnDraft } from '@/app/data/services/own_draft';
import { PrimaryBtn } from './button/primary_btn';
import dialog from './confirm_dialog.module.css';
import { focusAtEnd } from './element/focus_at_end';
import { TextController } from './element/text_controller';
import { TextField, type TextFieldProps } from './element/text_field';
import css from './text_dialog.module.css';

interface Question {
  title: string;
  /** Shown below the title, for example what happens after confirming. */
  message?: string;
  /** The initial text. */
  text?: string;
  hint?: string;
  maxLength: number;
  /** The height of the field. More than 1 makes it a text area. */
  lines?: number;
  keyboardType?: TextFieldProps['keyboardType'];
  /** The answer may be empty. */
  optional?: boolean;
  /** The error after confirming an empty answer. Without it, the button is disabled until something is typed. */
  emptyText?: string;
  confirmText?: string;
  /** The name under which an `OwnDraft` keeps what is typed, for a `save` that leaves the app. */
  draft?: string;
  /** Runs before the dialog closes. When it fails, the dialog says why and keeps the text. */
  save?: (text: string) => Promise<unknown>;
}

/** Asks for a text. Resolves with the trimmed text, or with undefined when the resident cancels. */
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
  const input = useRef<HTMLInputElement | HTMLTextAreaElement>(null);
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
    focusAtEnd(input.current);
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
        {/* Beside a number, such as a quantity, 1/5 would read as "1 of 5". */}
        {question.keyboardType !== 'numeric' && (
          <span className="num">{`${countCharacters(field.text)}/${maxLength}`}</span>
        )}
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
