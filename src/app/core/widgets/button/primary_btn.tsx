import { observer } from 'mobx-react-lite';
import type { Once } from '@/app/core/utils/once';
import { Icon } from '../icon';
import css from './buttons.module.css';

export interface PrimaryBtnProps {
  text: string;
  /** Before the text. */
  icon?: string;
  /** Without it the button is there but cannot be pressed yet. While a `once` action runs, the spinner turns. */
  onTap?: (() => void) | Once<[], unknown>;
  /** Heights of 45, 35 and 30; anything else is 25. */
  size?: 'big' | 'middle' | 'smiddle' | '';
  /** "buy" is orange, "gray" grey, "primary" the light teal look; all else is teal. */
  primary?: string;
  /** "plain" draws only the outline, "plainfill" a light ground. */
  plain?: 'plain' | 'plainfill' | '';
  /** Shows a spinner before the text and ignores taps. */
  loading?: boolean;
}

const heights = { big: '', middle: 'mid', smiddle: 'low' };
const families: Record<string, string> = { buy: 'buy', gray: 'quiet' };

/** The app's button. It is as wide as its parent; beside others in a row they share the width. */
export const PrimaryBtn = observer(function PrimaryBtn(props: PrimaryBtnProps) {
  const { text, icon, onTap, size = '', primary = '', plain = '' } = props;
  const loading = props.loading ?? (onTap && 'isRunning' in onTap && onTap.isRunning);
  const isLight = plain === 'plainfill' || (plain === '' && primary === 'primary');
  const look = plain === 'plain' ? 'line' : isLight ? 'soft' : '';
  return (
    <button
      type="button"
      className={`btn ${css.primary} ${size ? heights[size] : 'mini'} ${families[primary] ?? ''} ${look}`}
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
