import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import { clock } from '@/platform/clock';
import { WalletController } from '../controllers/wallet_controller';
import css from './wallet_records.module.css';

/** What the resident earned. */
export const WalletIncomeDetailsView = () => {
  const { incomeRecords } = useController(WalletController);
  const now = new Date(clock.now());
  return (
    <div className="screen">
      <CommonAppBar title={`${now.getFullYear()}年${now.getMonth() + 1}月收益明细`} />
      <ScrollView className={`grow ${css.incomes}`} onRefresh={incomeRecords.refresh}>
        <InfiniteList
          list={incomeRecords}
          columns={1}
          gap={0}
          empty={<EmptyState text="暂无收益明细" />}
          itemBuilder={({ displayDate, displayTitle, amountText }) => (
            <div className={css.income}>
              <time className="num cut">{displayDate}</time>
              <p className="cut-2 grow">{displayTitle}</p>
              <b className="num" data-length={Math.min(amountText.length, 6)}>
                {amountText}
              </b>
            </div>
          )}
        />
      </ScrollView>
    </div>
  );
};
