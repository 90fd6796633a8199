import type { ReactNode } from 'react';
import css from './page_note.module.css';

/** A notice at the top of a page. */
export const PageNote = ({ children }: { children: ReactNode }) => <p className={css.note}>{children}</p>;

/** Marks a page with sample data, so that residents don't take it for their own. */
export const SampleNote = ({ what = '订单' }) => <PageNote>{`示例${what}，仅供查看`}</PageNote>;
