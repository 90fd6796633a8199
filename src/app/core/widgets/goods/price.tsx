import { type Length, length } from '../length';
import { readAsPrice } from '../read_aloud';
import css from './price.module.css';

interface Props {
  /** With or without its sign and unit: "¥12.50", "90元/2小时". */
  text: string;
  /** What it cost before. */
  oldPrice?: string;
  /** Font size of the figure. Sign, unit and old price scale with it. */
  size?: Length;
}

/** A price: its figure large, everything around it small. */
export function Price({ text, oldPrice = '', size = 20 }: Props) {
  const [, figure = text, unit = ''] = /^\s*[¥￥]?\s*([\d.,]+)(.*)$/.exec(text) ?? [];
  const hasSign = /^\s*[¥￥]/.test(text) && !unit.startsWith('元');
  const before = /\d[\d.,-]*万?/.exec(oldPrice.replace(/\s/g, ''))?.[0] ?? '';
  const isCheaper = before !== '' && before !== figure;
  return (
    <b
      {...readAsPrice(text, isCheaper ? `¥${before}` : '')}
      className={`num ${css.price}`}
      style={{ fontSize: length(size, 'sp') }}
    >
      {hasSign && <small>¥</small>}
      {figure}
      {unit && <i>{unit}</i>}
      {isCheaper && <s>¥{before}</s>}
    </b>
  );
}
