import { observer } from 'mobx-react-lite';
import type { Once } from '@/app/core/utils/once';
import { Icon } from '../icon';
import css from './buttons.module.css';

type Colour = 'buy' | 'quiet';
type Ground = 'soft' | 'line';

export interface PrimaryBtnProps {
  text: string;
  /** SVG code of an icon before the text. */
  icon?: string;
  /** Without it the button is there but cannot be pressed yet. While a `once` action runs, the spinner turns. */
  onTap?: (() => void) | Once<[], unknown>;
  /** Heights of 45, 35 and 30; without it, 25. */
  size?: 'big' | 'middle' | 'low';
  /** Orange or grey instead of teal, and pale or only an outline instead of filled. */
  look?: Colour | Ground | `${Colour} ${Ground}` | '';
  /** Shows a spinner before the text and ignores taps. */
  loading?: boolean;
}

const heights = { big: '', middle: 'mid', low: 'low' };

/** The app's button. It is as wide as its parent; beside others in a row they share the width. */
export const PrimaryBtn = observer(function PrimaryBtn(props: PrimaryBtnProps) {
  const { text, icon, onTap, size, look = '' } = props;
  const loading = props.loading ?? (onTap && 'isRunning' in onTap && onTap.isRunning);
  return (
    <button
      type="button"
      className={`btn ${css.primary} ${size ? heights[size] : 'mini'} ${look}`}
      disabled={!onTap && !loading}
      aria-busy={loading}
      onClick={loading ? undefined : () => onTap?.()}
    >
      {loading && <i className="spin" />}
      {icon && !loading && <Icon svg={icon} size={18} color="currentColor" />}
      <span className="cut">{text}</span>
    </button>
  );
});
