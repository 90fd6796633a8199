import type { Ref } from 'react';
import { Icon } from '@/app/core/widgets/icon';
import css from './login_input.module.css';

interface Props {
  /** The text of an SVG. */
  icon: string;
  hint: string;
  value: string;
  onChange: (text: string) => void;
  hasError?: boolean;
  autoComplete: string;
  ref?: Ref<HTMLInputElement>;
}

/** A rounded field for digits, with a coloured border while it is focused or invalid. */
export const LoginInput = ({ icon, hint, value, onChange, hasError = false, autoComplete, ref }: Props) => (
  <label className={css.input} data-error={hasError || undefined}>
    <Icon svg={icon} />
    <input
      ref={ref}
      className="num"
      type="tel"
      inputMode="numeric"
      placeholder={hint}
      aria-label={hint}
      aria-invalid={hasError}
      value={value}
      onChange={(event) => onChange(event.target.value)}
      autoComplete={autoComplete}
    />
  </label>
);
