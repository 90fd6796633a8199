import { observer } from 'mobx-react-lite';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { yuanText } from '@/app/core/payment/money';
import { Icon } from '@/app/core/widgets/icon';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import { Tabs } from '@/app/core/widgets/tabs';
import type { PropertyPaymentItem } from '@/app/data/models/property_payment';
import down from '@/assets/images/arrow_down.svg?raw';
import right from '@/assets/images/arrow_right.svg?raw';
import { SquareCommunityHomeController } from '../controllers/square_community_home_controller';
import css from './community.module.css';

export const PropertyPaymentList = observer(function PropertyPaymentList() {
  const { bills } = useController(SquareCommunityHomeController);
  return (
    <div className={css.content}>
      <Tabs
        look="halves"
        words={['待缴费', '已缴费']}
        chosen={bills.paymentTab}
        onChoose={bills.onPaymentTabTap}
      >
        {(tab) => <BillList tab={tab} />}
      </Tabs>
    </div>
  );
});

const BillList = observer(function BillList({ tab }: { tab: number }) {
  const { bills } = useController(SquareCommunityHomeController);
  const list = bills.lists[tab];
  return (
    <>
      <button type="button" className={css.filter} onClick={bills.showPaymentTimeFilterSheet}>
        {bills.paymentFilterText}
        <Icon svg={down} size={14} />
      </button>
      <ScrollView key={bills.paymentFilterText} className="grow" onRefresh={bills.refreshPropertyPayments}>
        {list && (
          <InfiniteList
            list={list}
            rows={bills.visiblePropertyPayments(tab)}
            columns={1}
            gap={0}
            empty={<EmptyState text="暂无相关数据" />}
            errorTexts={{ title: '账单加载失败', retryText: '重新加载' }}
            itemBuilder={(bill) => (
              <PropertyPaymentRow
                bill={bill}
                onTap={() => nav.push('/square/community/property-payment/detail', bill)}
              />
            )}
          />
        )}
      </ScrollView>
    </>
  );
});

const PropertyPaymentRow = ({ bill, onTap }: { bill: PropertyPaymentItem; onTap: () => void }) => {
  const { paid, payable, overdue, paymentStatusText } = bill;
  const isLate = overdue && paymentStatusText !== '已逾期';
  return (
    <button type="button" className={`press ${css.bill}`} onClick={onTap}>
      {/* Not a `header`: Chromium leaves that out of what screen readers say for a button. */}
      <div>
        <h2 className="cut">{bill.title}</h2>
        <b data-late={overdue || undefined}>{isLate ? `${paymentStatusText} · 已逾期` : paymentStatusText}</b>
      </div>
      <p className="num">
        <time>{bill.periodText}</time>
        <span className="cut-2">{bill.address}</span>
        {paid && <Icon svg={right} size={14} />}
      </p>
      <footer>
        <span>{bill.amountLabel}</span>
        <strong className="num">¥{yuanText(bill.fen)}</strong>
        <i className={`btn low ${payable ? '' : 'quiet'}`}>{bill.actionText}</i>
      </footer>
    </button>
  );
};
