import css from './buttons.module.css';

export interface PrimaryBtnProps {
  text: string;
  /** Without it the button is there but cannot be pressed yet. */
  onTap?: () => void;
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
export function PrimaryBtn({ text, onTap, size = '', primary = '', plain = '', loading }: PrimaryBtnProps) {
  const isLight = plain === 'plainfill' || (plain === '' && primary === 'primary');
  const look = plain === 'plain' ? 'line' : isLight ? 'soft' : '';
  return (
    <button
      type="button"
      className={`btn ${css.primary} ${size ? heights[size] : 'mini'} ${families[primary] ?? ''} ${look}`}
      disabled={!onTap && !loading}
      aria-busy={loading}
      onClick={loading ? undefined : onTap}
    >
      {loading && <i className="spin" />}
      <span className="cut">{text}</span>
    </button>
  );
}
