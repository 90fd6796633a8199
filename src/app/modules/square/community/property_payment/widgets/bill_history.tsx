import { Block } from '@/app/core/widgets/goods/block';
import { Timeline } from '@/app/core/widgets/timeline';
import type { PropertyBill } from '@/app/data/models/property_bill';
import css from './bill_history.module.css';

const joined = (...parts: string[]) => parts.filter(Boolean).join('  ');

/** What has happened to a bill: payments, corrections and the rest. */
export const BillHistory = ({ bill: { payments, adjustments, events } }: { bill: PropertyBill }) => (
  <>
    {payments.length > 0 && (
      <Block title="缴费记录">
        {payments.map(({ methodText, time, payer, amount, isReversed }, i) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two payments can be alike
          <div key={i} className={css.payment}>
            <p>
              <b>{methodText}</b>
              <small className="num">{joined(time, payer)}</small>
            </p>
            <strong className="num">¥{amount.toFixed(2)}</strong>
            {isReversed && <span className="tag grey">已冲正</span>}
          </div>
        ))}
      </Block>
    )}
    {adjustments.length > 0 && (
      <Block title="账单调整">
        <Timeline
          steps={adjustments.map(({ reason, time, operator }) => ({
            title: reason || '账单调整',
            note: joined(time, operator),
          }))}
        />
      </Block>
    )}
    {events.length > 0 && (
      <Block title="账单动态">
        <Timeline steps={events.toSorted((a, b) => b.time.localeCompare(a.time))} />
      </Block>
    )}
  </>
);
