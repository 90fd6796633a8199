import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { type Close, nav } from '@/app/core/navigation/navigator';
import { once } from '@/app/core/utils/once';
import backspace from '@/assets/images/backspace.svg?raw';
import { Icon } from './icon';
import css from './price_sheet.module.css';
import { toast } from './toast';

interface Question {
  title: string;
  /** Shown until something is typed. */
  hint?: string;
  /** In yuan: the current price. */
  before?: number;
  /** A line above the keys, for example about the service fee. */
  note?: string;
  /** Runs before the sheet closes. When it fails, the sheet keeps what was typed. */
  save?: (yuan: number) => Promise<unknown>;
}

/** Asks for a price in yuan. Resolves with a number above 0, or with undefined when the sheet is closed. */
export const askPrice = (question: Question): Promise<number | undefined> =>
  nav.sheet<number>((close) => <PriceSheet question={question} close={close} />);

/** Returns `text` after another key: with at most two decimals and without leading zeros. */
export function typePrice(text: string, key: string): string {
  if (key === '.') return text.includes('.') ? text : `${text || '0'}.`;
  if (text === '0') return key;
  return /\.\d\d$/.test(text) || text.length >= 9 ? text : text + key;
}

const PriceSheet = observer(function PriceSheet({
  question,
  close,
}: {
  question: Question;
  close: Close<number>;
}) {
  const { title, hint = '输入定价', before, note, save } = question;
  const [text, setText] = useState('');
  const [confirm] = useState(() =>
    once(async (typed: string) => {
      const yuan = Number(typed);
      if (!(yuan > 0)) return toast('请输入正确价格');
      await save?.(yuan);
      return close(yuan);
    }),
  );
  return (
    <div className={css.sheet}>
      <h2 className="sheet-title">{title}</h2>
      <output className={`num ${css.price}`} aria-label={title}>
        ¥ {text || <span>{hint}</span>}
      </output>
      {before !== undefined && <p className={`num ${css.before}`}>原价: ¥ {before.toFixed(2)}</p>}
      {note && <p className={css.note}>{note}</p>}
      <div className={css.pad}>
        {[...'1234567890.'].map((key) => (
          <button key={key} type="button" className="press num" onClick={() => setText(typePrice(text, key))}>
            {key}
          </button>
        ))}
        <button type="button" className="press" aria-label="删除" onClick={() => setText(text.slice(0, -1))}>
          <Icon svg={backspace} size={24} />
        </button>
        <button
          type="button"
          className={`press ${css.confirm}`}
          aria-busy={confirm.isRunning}
          onClick={() => confirm(text)}
        >
          {confirm.isRunning ? <i className="spin" /> : '确定'}
        </button>
      </div>
    </div>
  );
});
