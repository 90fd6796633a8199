import css from './switch.module.css';

interface Props {
  /** For screen readers. The visible text is part of the row around the switch. */
  label: string;
  checked: boolean;
  /** Without it, the switch is disabled. */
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
