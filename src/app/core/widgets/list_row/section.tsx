import type { ReactNode } from 'react';
import css from './list_row.module.css';

/** Rows that belong together, white under their title. */
export const Section = ({ title, children }: { title: string; children: ReactNode }) => (
  <section>
    <h2 className={css.title}>{title}</h2>
    <div className={css.rows}>{children}</div>
  </section>
);
