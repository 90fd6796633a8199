import type { ReactNode } from 'react';
import { PageConstants } from '@/app/core/constrants/page_constants';
import arrow from '@/assets/images/arrow_right.svg?raw';
import { Icon } from '../icon';
import { type Length, length } from '../length';
import css from './inputs.module.css';

export interface FormRowProps {
  label: string;
  labelWidth?: Length;
  /** Marks that an answer is needed. */
  required?: boolean;
  /** Why the answer isn't accepted. */
  error?: string;
}

interface Props extends FormRowProps {
  /** What was chosen, when the row opens a chooser. */
  value?: string;
  hintText?: string;
  onTap?: () => void;
  /** Anything else to answer with, such as a `Switch`. */
  children?: ReactNode;
  /** The id of the field inside. */
  field?: string;
}

/** A row of a form whose answer is chosen; `InputLine` is the one to type in. */
export const FormRow = ({
  label,
  labelWidth = PageConstants.inputLabelWidth,
  required,
  error,
  ...row
}: Props) => (
  <div className={css.row} data-wrong={Boolean(error) || undefined}>
    <label className={css.label} htmlFor={row.field} style={{ width: length(labelWidth) }}>
      {required && <i aria-hidden="true">*</i>}
      {label}
    </label>
    <div className={css.answer}>
      {row.children ?? (
        <button
          type="button"
          className={`press ${css.box}`}
          data-size="big"
          aria-label={`${label} ${row.value ?? ''}`}
          onClick={row.onTap}
        >
          <span className="cut" data-hint={row.hintText ?? '请选择'}>
            {row.value}
          </span>
          <Icon svg={arrow} size={PageConstants.iconSize} />
        </button>
      )}
    </div>
    {error && (
      <p className={css.error} role="alert">
        {error}
      </p>
    )}
  </div>
);
