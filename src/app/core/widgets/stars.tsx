import { useId } from 'react';
import star from '@/assets/images/collect_icon_s.svg?raw';
import { Icon } from './icon';
import { type Length, length } from './length';
import css from './stars.module.css';

interface Props {
  /** From 0 to 5, rounded to whole stars. */
  value: number;
  size?: Length;
  /** Lets the resident choose. */
  onChange?: (value: number) => void;
  /** What is rated, for screen readers. */
  label?: string;
}

const five = [1, 2, 3, 4, 5];

export function Stars({ value, size = 14, onChange, label = '评分' }: Props) {
  const name = useId();
  const lit = Math.round(value);
  const picture = (place: number) => <Icon svg={star} color={place <= lit ? 'var(--price)' : '#dfe3e9'} />;
  const style = { fontSize: length(size) };
  if (!onChange) {
    return (
      <span className={css.stars} style={style} role="img" aria-label={`${label} ${lit} 星`}>
        {five.map((place) => (
          <span key={place}>{picture(place)}</span>
        ))}
      </span>
    );
  }
  return (
    <span className={css.stars} style={style} role="radiogroup" aria-label={label}>
      {five.map((place) => (
        <label key={place} className="reach">
          <input
            type="radio"
            name={name}
            aria-label={`${place} 星`}
            checked={place === lit}
            onChange={() => onChange(place)}
          />
          {picture(place)}
        </label>
      ))}
    </span>
  );
}
