import type { ReactNode } from 'react';
import css from './only_to_look.module.css';

/** What residents should know about a page before they use it, on top of it. */
export const PageNote = ({ children }: { children: ReactNode }) => <p className={css.note}>{children}</p>;

/** On pages of examples: nobody may take one for their own. */
export const OnlyToLook = ({ what = '订单' }) => <PageNote>{`示例${what}，仅供查看`}</PageNote>;
