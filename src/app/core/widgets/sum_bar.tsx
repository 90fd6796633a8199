import type { ReactNode } from 'react';
import { formatPrice } from '@/app/core/utils/common';
import { PrimaryBtn, type PrimaryBtnProps } from './button/primary_btn';
import css from './sum_bar.module.css';
import { Yuan } from './yuan';

interface Props extends Pick<PrimaryBtnProps, 'text' | 'onTap' | 'look' | 'loading'> {
  /** In yuan. A string is shown unchanged. */
  sum: number | string;
  label?: string;
  /** Under the sum, such as what a coupon takes off. */
  note?: string;
}

/** A bar with the actions of a page. It stays at the foot while the page scrolls. */
export const FootBar = ({ children }: { children: ReactNode }) => (
  <footer className={css.bar}>{children}</footer>
);

/** A `FootBar` with the total price and a button to continue. */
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
