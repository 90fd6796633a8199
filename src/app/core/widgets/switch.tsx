import css from './switch.module.css';

interface Props {
  /** Says what it turns on; a row shows the words beside it. */
  label: string;
  checked: boolean;
  /** Without it, the switch can be seen but not turned. */
  onChange?: (checked: boolean) => void;
}

export const Switch = ({ label, checked, onChange }: Props) => (
  <input
    type="checkbox"
    role="switch"
    className={css.switch}
    aria-label={label}
    aria-checked={checked}
    checked={checked}
    disabled={!onChange}
    onChange={(event) => onChange?.(event.target.checked)}
  />
);
