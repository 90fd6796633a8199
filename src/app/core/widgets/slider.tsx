import type { CSSProperties } from 'react';
import css from './slider.module.css';

interface Props {
  /** For screen readers. */
  name: string;
  value: number;
  min?: number;
  max?: number;
  step?: number;
  disabled?: boolean;
  onChange: (value: number) => void;
  /** Called when the resident lets go of the slider. */
  onRelease?: () => void;
}

/** A value between two ends, chosen with the finger. */
export const Slider = ({ name, value, min = 0, max = 100, step, disabled, onChange, onRelease }: Props) => (
  <input
    type="range"
    className={css.slider}
    aria-label={name}
    min={min}
    max={max}
    step={step}
    value={value}
    style={{ '--part': `${((value - min) / (max - min)) * 100}%` } as CSSProperties}
    disabled={disabled}
    onChange={({ target }) => onChange(Number(target.value))}
    onPointerUp={onRelease}
    onKeyUp={onRelease}
  />
);
