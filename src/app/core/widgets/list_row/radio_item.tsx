import type { Int64 } from '@/app/core/utils/json_value';
import css from './list_row.module.css';
import { RadioIcon } from './radio_icon';

interface Props {
  label: string;
  description?: string;
  /** This row's choice. */
  value: Int64;
  /** The current choice of the whole list. */
  groupValue: Int64;
  onChanged: (value: Int64) => void;
}

/** One option of a list in which a single one is selected. */
export const RadioItem = ({ label, description, value, groupValue, onChanged }: Props) => (
  <button
    type="button"
    className={`press ${css.row}`}
    aria-pressed={value === groupValue}
    onClick={() => onChanged(value)}
  >
    <span className="grow">
      {label}
      {description && <small>{description}</small>}
    </span>
    <RadioIcon selected={value === groupValue} />
  </button>
);
