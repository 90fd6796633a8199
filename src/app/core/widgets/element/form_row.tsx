import { type ReactNode, useId } from 'react';
import arrow from '@/assets/images/arrow_right.svg?raw';
import { Icon } from '../icon';
import { type Length, length } from '../length';
import css from './form_row.module.css';
import type { TextController } from './text_controller';
import { TextField, type TextFieldProps } from './text_field';

type Field = Pick<
  TextFieldProps,
  'hintText' | 'keyboardType' | 'maxLength' | 'tidy' | 'lines' | 'readOnly' | 'onChanged' | 'style'
>;

export interface FormRowProps extends Field {
  label: string;
  /** Marks that an answer is needed. */
  required?: boolean;
  /** Why the answer isn't accepted. */
  error?: string;
  /** For an answer that is typed. */
  controller?: TextController;
  /** For an answer that is chosen: the current one. `onTap` opens the chooser. */
  value?: string;
  onTap?: () => void;
  /** Anything else to answer with, such as a `Switch`, or a button behind the field. */
  children?: ReactNode;
  /** A grey field beside its label, instead of a row on a white card. */
  boxed?: boolean;
  labelWidth?: Length;
}

/** A question of a form with its answer. */
export function FormRow(props: FormRowProps) {
  const { label, required, error, controller, value, onTap, children, boxed, labelWidth, ...field } = props;
  const id = useId();
  const hint = field.hintText ?? '请选择';
  const isField = controller !== undefined || onTap !== undefined;
  const isTall = (field.lines ?? 1) > 1;
  // Screen readers read the question as part of the field's label. The visible label is hidden from them.
  const question = required ? `${label} 必填` : label;
  return (
    <div
      className={css.row}
      data-look={boxed ? 'boxed' : 'listed'}
      data-tall={isTall || undefined}
      data-wrong={Boolean(error) || undefined}
    >
      <label
        className={css.label}
        htmlFor={controller && id}
        aria-hidden={isField || undefined}
        data-required={required}
        style={{ width: labelWidth === undefined ? undefined : length(labelWidth) }}
      >
        {label}
      </label>
      <div className={css.answer} data-field={isField || undefined}>
        {controller && (
          <TextField
            id={id}
            controller={controller}
            label={question}
            hintText="请输入"
            isWrong={Boolean(error)}
            {...field}
          />
        )}
        {onTap && (
          <button type="button" className="press" aria-label={`${question} ${value || hint}`} onClick={onTap}>
            <span data-hint={hint} style={field.style}>
              {value}
            </span>
            <Icon svg={arrow} size={16} />
          </button>
        )}
        {children}
      </div>
      {error && (
        <p className={css.error} role="alert">
          {error}
        </p>
      )}
    </div>
  );
}
