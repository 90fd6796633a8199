import { useController } from '@/app/core/navigation/use_controller';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import { type WalletBalanceFlowModel, walletStatusText } from '@/app/data/models/wallet_models';
import { WalletController } from '../controllers/wallet_controller';
import { WalletScaffold } from '../widgets/wallet_scaffold';
import css from './wallet_records.module.css';

/** Every change of the balance. */
export const WalletDetailsView = () => {
  const { detailItems } = useController(WalletController);
  return (
    <WalletScaffold title="余额明细">
      <ScrollView className={`grow ${css.flow}`} onRefresh={detailItems.refresh}>
        <InfiniteList
          list={detailItems}
          columns={1}
          gap={0}
          empty={<EmptyState text="暂无余额明细" />}
          itemBuilder={(item) => <FlowRow item={item} />}
        />
      </ScrollView>
    </WalletScaffold>
  );
};

const FlowRow = ({ item }: { item: WalletBalanceFlowModel }) => (
  <div className={css.row}>
    <div className="grow">
      <p className={css.title}>
        <b className="cut">{item.title}</b>
        <em>{walletStatusText(item.status)}</em>
      </p>
      <time className="num">{item.createTime}</time>
    </div>
    <span className="num">{item.amountText}</span>
  </div>
);
