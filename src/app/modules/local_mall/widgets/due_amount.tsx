import { Yuan } from '@/app/core/widgets/yuan';
import css from './due_amount.module.css';

/** The large amount on a payment page. */
export const DueAmount = ({ amount, note }: { amount: string; note?: string }) => (
  <section className={css.due}>
    <Yuan amount={amount} />
    {note && <p>{note}</p>}
  </section>
);
