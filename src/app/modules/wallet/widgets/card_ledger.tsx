import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { yuanText } from '@/app/core/payment/money';
import { minuteText } from '@/app/core/utils/days';
import type { PagedList } from '@/app/core/utils/paged_list';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { PickerSheet } from '@/app/core/widgets/picker_sheet';
import { EmptyState } from '@/app/core/widgets/states';
import { Tabs } from '@/app/core/widgets/tabs';
import type { WalletCardLedgerModel } from '@/app/data/models/wallet_models';
import { ledgerTypeLabel, scopeLabel } from '../card_words';
import css from './card_ledger.module.css';

const filters = [
  { word: '全部', type: undefined },
  { word: '充值', type: 'RECHARGE' },
  { word: '消费', type: 'CONSUME' },
];

/** Recharges and expenses of all the resident's cards. */
export const CardLedger = observer(function CardLedger({ list }: { list: PagedList<WalletCardLedgerModel> }) {
  const [filter, setFilter] = useState(0);
  const type = filters[filter]?.type;
  const fits = (item: WalletCardLedgerModel) => !type || item.type === type;
  const hasNone = list.items.length > 0 && !list.hasMore && !list.items.some(fits);
  return (
    <PickerSheet
      title="余额明细"
      search={<Tabs words={filters.map(({ word }) => word)} chosen={filter} onChoose={setFilter} />}
    >
      {hasNone ? (
        <EmptyState text="暂无余额明细" />
      ) : (
        // The server can't filter. Rows left out here have no height, so the list loads more pages until it is filled.
        <InfiniteList
          key={filter}
          list={list}
          columns={1}
          gap={0}
          empty={<EmptyState text="暂无余额明细" />}
          itemBuilder={(item) => fits(item) && <Row item={item} />}
        />
      )}
    </PickerSheet>
  );
});

const Row = ({ item }: { item: WalletCardLedgerModel }) => {
  const { isExpense, remark, type, scope, createTime, amount } = item;
  return (
    <div className={css.row} data-expense={isExpense || undefined}>
      <i aria-hidden="true">{isExpense ? '−' : '+'}</i>
      <div className="grow">
        <b className="cut">{remark || ledgerTypeLabel(type)}</b>
        <small className="num">
          {scopeLabel(scope)} · {minuteText(createTime)}
        </small>
      </div>
      <span className="num">
        {isExpense ? '-' : '+'}¥{yuanText(Math.abs(amount))}
      </span>
    </div>
  );
};
