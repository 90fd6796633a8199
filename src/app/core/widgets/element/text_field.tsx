import { observer } from 'mobx-react-lite';
import { type CSSProperties, type KeyboardEvent, type RefObject, useRef } from 'react';
import { isActionKey } from '@/app/core/utils/is_action_key';
import { isDigitTooMany } from '@/app/core/utils/phone_number';
import { decimalIn, digitsIn } from '@/app/core/utils/typed_text';
import { limitTyping } from './limit_typing';
import type { TextController } from './text_controller';

type Field = HTMLInputElement | HTMLTextAreaElement;

export interface TextFieldProps {
  controller: TextController;
  hintText?: string;
  /** In visible characters: an emoji counts as one. */
  maxLength?: number;
  /** Corrects what is typed or pasted, before `maxLength` applies. Fields for numbers drop other signs by default. */
  tidy?: (text: string) => string;
  /** Called when typed or pasted text was cut because of `maxLength`. */
  onCut?: () => void;
  keyboardType?: 'text' | 'numeric' | 'decimal' | 'tel' | 'email' | 'url';
  /** What the keyboard's action key says. */
  actionKey?: 'done' | 'search' | 'send' | 'next' | 'go';
  /** The field's height in lines. With more than one, it accepts several lines. */
  lines?: number;
  /** Keeps the text as it is, while it is being sent for example. */
  readOnly?: boolean;
  /** Gets the field, for `focusNode.current?.focus()`. */
  focusNode?: RefObject<HTMLElement | null>;
  onChanged?: (text: string) => void;
  /** Called by the keyboard's action key. Without it, that key hides the keyboard. */
  onSubmitted?: (text: string) => void;
  /** For a label that stands elsewhere. */
  id?: string;
  /** For screen readers, when neither a label nor the hint says what belongs here. */
  label?: string;
  /** Tells screen readers that the text isn't accepted. */
  isWrong?: boolean;
  className?: string;
  style?: CSSProperties;
}

const asTyped = (text: string) => text;
const tidyNumber: Partial<Record<string, typeof asTyped>> = { numeric: digitsIn, decimal: decimalIn };

/** A text field without styles of its own: its parent styles it. */
export const TextField = observer(function TextField(props: TextFieldProps) {
  const { controller, hintText, maxLength = Number.POSITIVE_INFINITY, lines = 1, focusNode } = props;
  const { tidy = tidyNumber[props.keyboardType ?? 'text'] ?? asTyped } = props;
  /** The text before the input method began to compose; undefined when it isn't composing. */
  const beforeComposing = useRef<string>(undefined);

  const write = (text: string) => {
    if (text === controller.text) return;
    controller.text = text;
    props.onChanged?.(text);
    // A correction interrupts the input method, and no `compositionend` follows.
    if (controller.text !== text) beforeComposing.current = undefined;
  };

  const accept = (field: Field, before: string) => {
    const caret = field.selectionEnd ?? field.value.length;
    const start = tidy(field.value.slice(0, caret));
    const text = start + tidy(field.value.slice(caret));
    const isFullPhone = props.keyboardType === 'tel' && isDigitTooMany(before, text);
    const allowed = limitTyping(before, text, start.length, isFullPhone ? before.length : maxLength);
    if (allowed.text !== field.value) {
      field.value = allowed.text;
      field.setSelectionRange(allowed.caret, allowed.caret);
    }
    if (allowed.text !== text) props.onCut?.();
    write(allowed.text);
  };

  const shared = {
    ref: (field: Field | null) => {
      if (focusNode) focusNode.current = field;
    },
    value: controller.text,
    placeholder: hintText,
    readOnly: props.readOnly,
    id: props.id,
    'aria-label': props.label,
    'aria-invalid': props.isWrong || undefined,
    className: props.className,
    style: props.style,
    autoComplete: 'off',
    autoCapitalize: 'off',
    spellCheck: false,
    onChange: ({ currentTarget }: { currentTarget: Field }) => {
      // Pinyin letters become fewer characters, so the limit only applies once the input method has finished.
      if (beforeComposing.current === undefined) accept(currentTarget, controller.text);
      else write(currentTarget.value);
    },
    onCompositionStart: () => {
      beforeComposing.current = controller.text;
    },
    onCompositionEnd: ({ currentTarget }: { currentTarget: Field }) => {
      accept(currentTarget, beforeComposing.current ?? '');
      beforeComposing.current = undefined;
    },
    onBlur: () => {
      // iPhones don't report here that composing has ended, and leave invisible spaces between pinyin letters.
      beforeComposing.current = undefined;
      const text = controller.text.replaceAll('\u2006', '');
      // Keyboards end dictated words with a full stop: a search finds nothing with it, and a name is wrong. Not removed
      // earlier, as a correction while words are dictated can make iPhones lose the rest.
      const isSentence = lines > 1 || props.actionKey === 'send';
      write(isSentence ? text : text.replace(/。$/, ''));
    },
  };
  if (lines > 1) return <textarea rows={lines} {...shared} />;

  const onKeyDown = (event: KeyboardEvent<HTMLInputElement>) => {
    if (!isActionKey(event)) return;
    // Keeps the browser from also submitting a form around the field.
    event.preventDefault();
    // Also hides the keyboard after a search: it would cover what was found.
    if (!props.onSubmitted || props.actionKey === 'search') event.currentTarget.blur();
    // The last word may still be open, and no `compositionend` follows if `onSubmitted` empties the field.
    if (beforeComposing.current !== undefined) shared.onCompositionEnd(event);
    props.onSubmitted?.(controller.text);
  };
  return (
    <input
      inputMode={props.keyboardType}
      enterKeyHint={props.actionKey ?? 'done'}
      onKeyDown={onKeyDown}
      {...shared}
    />
  );
});
