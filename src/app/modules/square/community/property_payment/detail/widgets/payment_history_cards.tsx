import { Block } from '@/app/core/widgets/block';
import { Timeline } from '@/app/core/widgets/timeline';
import type { PropertyPaymentItem } from '@/app/data/models/property_payment';
import css from './payment_history_cards.module.css';

const joined = (...parts: string[]) => parts.filter(Boolean).join('  ');

/** What has happened to a bill: payments, corrections and the rest. */
export const PaymentHistoryCards = ({ item }: { item: PropertyPaymentItem }) => {
  const { payments, adjustments, timeline } = item;
  return (
    <>
      {payments.length > 0 && (
        <Block title="缴费记录">
          {payments.map(({ methodText, paymentTime, payerName, amount, reversed }, i) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: two payments can be alike
            <div key={i} className={css.payment}>
              <p>
                <b>{methodText}</b>
                <small className="num">{joined(paymentTime, payerName)}</small>
              </p>
              <strong className="num">¥{amount.toFixed(2)}</strong>
              {reversed && <span className="tag grey">已冲正</span>}
            </div>
          ))}
        </Block>
      )}
      {adjustments.length > 0 && (
        <Block title="账单调整">
          <Timeline
            steps={adjustments.map(({ reason, adjustmentTime, operatorName }) => ({
              title: reason || '账单调整',
              note: joined(adjustmentTime, operatorName),
            }))}
          />
        </Block>
      )}
      {timeline.length > 0 && (
        <Block title="账单动态">
          <Timeline
            steps={timeline
              .toSorted((a, b) => b.eventTime.localeCompare(a.eventTime))
              .map(({ eventTypeText: title, eventTime: time }) => ({ title, time }))}
          />
        </Block>
      )}
    </>
  );
};
