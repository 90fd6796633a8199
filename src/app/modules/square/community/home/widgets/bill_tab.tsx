import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { yuanText } from '@/app/core/payment/money';
import { Icon } from '@/app/core/widgets/icon';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import { Tabs } from '@/app/core/widgets/tabs';
import type { PropertyBill } from '@/app/data/models/property_bill';
import down from '@/assets/images/arrow_down.svg?raw';
import { CommunityHomeController } from '../controllers/community_home_controller';
import css from './community.module.css';

export const BillTab = observer(function BillTab() {
  const { bills } = useController(CommunityHomeController);
  return (
    <div className={css.tab}>
      <Tabs look="segments" words={['待缴费', '已缴费']} chosen={bills.tab} onChoose={bills.choose}>
        {(tab) => <BillList tab={tab} />}
      </Tabs>
    </div>
  );
});

const BillList = observer(function BillList({ tab }: { tab: number }) {
  const { bills } = useController(CommunityHomeController);
  const list = bills.lists[tab];
  return (
    <ScrollView className="grow" onRefresh={bills.refresh}>
      <button type="button" className={css.filter} onClick={bills.chooseTime}>
        {bills.timeText}
        <Icon svg={down} size={14} />
      </button>
      {list && (
        <InfiniteList
          list={list}
          rows={bills.shown(tab)}
          columns={1}
          empty={<EmptyState text={tab === 0 ? '暂无待缴账单' : '暂无缴费记录'} />}
          itemBuilder={(bill) => <BillCard bill={bill} onTap={() => bills.open(bill)} />}
        />
      )}
    </ScrollView>
  );
});

const BillCard = ({ bill, onTap }: { bill: PropertyBill; onTap: () => void }) => {
  const { isPaid, isPayable, isMarkedOverdue, statusText } = bill;
  const isLate = isMarkedOverdue && statusText !== '已逾期';
  return (
    <button type="button" className={`press ${css.card} ${css.bill}`} onClick={onTap}>
      <header>
        <h2 className="cut">{bill.title}</h2>
        <b data-late={isMarkedOverdue || undefined}>{isLate ? `${statusText} · 已逾期` : statusText}</b>
      </header>
      <p className="num">
        <time>{bill.periodText}</time>
        <span className="cut">{bill.address}</span>
      </p>
      <footer>
        <span>{isPaid ? '应缴金额' : '待缴金额'}</span>
        <strong className="num" data-paid={isPaid || undefined}>
          ¥{yuanText(bill.fen)}
        </strong>
        <i className={`btn low ${isPayable ? 'buy' : 'quiet'}`}>
          {!isPayable ? '查看详情' : bill.isPartlyPaid ? '去补缴' : '立即缴费'}
        </i>
      </footer>
    </button>
  );
};
