import type { ReactNode } from 'react';
import { formatPrice } from '@/app/core/utils/common';
import { PrimaryBtn, type PrimaryBtnProps } from './button/primary_btn';
import css from './sum_bar.module.css';
import { Yuan } from './yuan';

interface Props extends Pick<PrimaryBtnProps, 'text' | 'onTap' | 'look' | 'loading'> {
  /** In yuan; as a text, it is shown as it stands. */
  sum: number | string;
  label?: string;
  /** Under the sum, such as what a coupon takes off. */
  note?: string;
}

/** At the foot of a page, while it scrolls: what can be done with it. */
export const FootBar = ({ children }: { children: ReactNode }) => (
  <footer className={css.bar}>{children}</footer>
);

/** At the foot of a page: what it costs, and the button that goes on. */
export const SumBar = ({ sum, label = '合计', note, ...button }: Props) => (
  <FootBar>
    <div className="grow">
      <p>
        {label}
        <Yuan amount={typeof sum === 'string' ? sum : formatPrice(sum)} />
      </p>
      {note && <small className="cut">{note}</small>}
    </div>
    <div className={css.button}>
      <PrimaryBtn size="big" look="buy" {...button} />
    </div>
  </FootBar>
);
