import css from './due_amount.module.css';

/** The one figure of a page. */
export const DueAmount = ({ amount, note }: { amount: string; note?: string }) => (
  <section className={css.due}>
    <b className="num">
      <small>¥</small>
      {amount}
    </b>
    {note && <p>{note}</p>}
  </section>
);
