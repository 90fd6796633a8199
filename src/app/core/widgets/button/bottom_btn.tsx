import type { ReactNode } from 'react';
import css from './buttons.module.css';
import { PrimaryBtn, type PrimaryBtnProps } from './primary_btn';

/** The big buttons at the end of a page, side by side. */
export const BottomBtns = ({ children }: { children: ReactNode }) => (
  <div className={css.bottom}>{children}</div>
);

/** The one big button at the end of a page. */
export const BottomBtn = (props: Pick<PrimaryBtnProps, 'text' | 'onTap' | 'loading' | 'look'>) => (
  <BottomBtns>
    <PrimaryBtn size="big" {...props} />
  </BottomBtns>
);
