import { type Length, length } from '../length';
import css from './price.module.css';

interface Props {
  /** With or without its sign and unit: "¥12.50", "90元/2小时". */
  text: string;
  /** What it cost before. */
  old?: string;
  /** Of the figure; sign, unit and old price follow. */
  size?: Length;
}

/** A price: its figure large, everything around it small. */
export function Price({ text, old = '', size = 20 }: Props) {
  const [, figure = text, unit = ''] = /^\s*[¥￥]?\s*([\d.,]+)(.*)$/.exec(text) ?? [];
  const hasSign = /^\s*[¥￥]/.test(text) && !unit.startsWith('元');
  const before = old.replace(/[¥￥\s]/g, '');
  return (
    <b className={`num ${css.price}`} style={{ fontSize: length(size, 'sp') }}>
      {hasSign && <small>¥</small>}
      {figure}
      {unit && <i>{unit}</i>}
      {before && before !== figure && <s>¥{before}</s>}
    </b>
  );
}
