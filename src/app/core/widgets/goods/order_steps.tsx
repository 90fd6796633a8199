import arrow from '@/assets/images/arrow_right.svg?raw';
import { Icon } from '../icon';
import css from './order_steps.module.css';

interface Props {
  steps: readonly string[];
  /** How many of them are done. */
  reached: number;
}

/** The way of an order side by side: ticked when reached, numbered when still to come. */
export const OrderSteps = ({ steps, reached }: Props) => (
  <ol className={css.steps}>
    {steps.map((step, i) => (
      <li key={step} data-reached={i < reached || undefined}>
        <i className="num">
          {i < reached ? (
            <svg viewBox="0 0 24 24" role="img" aria-label="已打勾">
              <path d="m5 12.5 4.7 4.7L19.5 7" />
            </svg>
          ) : (
            i + 1
          )}
        </i>
        <span>{step}</span>
        {i > 0 && <Icon svg={arrow} size={16} color="var(--arrow)" className={css.arrow} />}
      </li>
    ))}
  </ol>
);
