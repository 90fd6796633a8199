import { observer } from 'mobx-react-lite';
import { type CSSProperties, type KeyboardEvent, type RefObject, useRef } from 'react';
import { limitTyping } from './limit_typing';
import type { TextController } from './text_controller';

type Field = HTMLInputElement | HTMLTextAreaElement;

export interface TextFieldProps {
  controller: TextController;
  hintText?: string;
  /** In characters as the resident counts them. */
  maxLength?: number;
  /** More was typed or pasted, and has been cut. */
  onCut?: () => void;
  keyboardType?: 'text' | 'numeric' | 'decimal' | 'tel' | 'email' | 'url';
  /** What the keyboard's action key says. */
  actionKey?: 'done' | 'search' | 'send' | 'next' | 'go';
  /** More than one makes it a field of several lines, this high. */
  lines?: number;
  /** Keeps the text as it is, while it is being sent for example. */
  readOnly?: boolean;
  /** Gets the field, for `focusNode.current?.focus()`. */
  focusNode?: RefObject<HTMLElement | null>;
  onChanged?: (text: string) => void;
  /** The action key. Without it, the key puts the keyboard away. */
  onSubmitted?: (text: string) => void;
  /** For a label that stands elsewhere. */
  id?: string;
  /** For screen readers, when neither a label nor the hint says what belongs here. */
  label?: string;
  /** What stands there isn't accepted. */
  isWrong?: boolean;
  className?: string;
  style?: CSSProperties;
}

/** A bare field on a text controller; the looks come from what it stands in. */
export const TextField = observer(function TextField(props: TextFieldProps) {
  const { controller, hintText, maxLength = Number.POSITIVE_INFINITY, lines = 1, focusNode } = props;
  /** What stood there before the input method began to compose. */
  const beforeComposing = useRef<string>(undefined);

  const write = (text: string) => {
    if (text === controller.text) return;
    controller.text = text;
    props.onChanged?.(text);
  };

  const accept = (field: Field, before: string) => {
    const caret = field.selectionEnd ?? field.value.length;
    const allowed = limitTyping(before, field.value, caret, maxLength);
    if (allowed.text !== field.value) {
      field.value = allowed.text;
      field.setSelectionRange(allowed.caret, allowed.caret);
      props.onCut?.();
    }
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
      // Half a syllable of pinyin is longer than the character it becomes: the limit waits.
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
  };
  if (lines > 1) return <textarea rows={lines} {...shared} />;

  const onKeyDown = (event: KeyboardEvent<HTMLInputElement>) => {
    // 229: the key belongs to the input method, which takes the letters as they are with it.
    if (event.key !== 'Enter' || event.nativeEvent.isComposing || event.keyCode === 229) return;
    // Or a form around the field would be sent as well.
    event.preventDefault();
    if (props.onSubmitted) props.onSubmitted(controller.text);
    else event.currentTarget.blur();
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
