import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { crystals } from '@/app/core/utils/point_names';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import { Tabs } from '@/app/core/widgets/tabs';
import type { CrystalRecord } from '@/app/data/models/wallet_models';
import { CrystalRecordsController } from '../controllers/crystal_records_controller';
import css from './crystal_records_view.module.css';

export const CrystalRecordsView = observer(function CrystalRecordsView() {
  const { filters, filter, selectFilter } = useController(CrystalRecordsController);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title={`${crystals}明细`} />
      <Tabs words={filters.map(({ word }) => word)} chosen={filter} onChoose={selectFilter}>
        {(tab) => {
          const { list, empty } = filters[tab] as (typeof filters)[0];
          return (
            <ScrollView className="grow" onRefresh={list.refresh}>
              <InfiniteList
                list={list}
                columns={1}
                gap="var(--s-3)"
                endText="已显示全部明细"
                errorTexts={{ retryText: '重新加载' }}
                empty={<EmptyState text={empty} />}
                itemBuilder={(record) => <RecordCard record={record} />}
              />
            </ScrollView>
          );
        }}
      </Tabs>
    </div>
  );
});

const directions: Record<string, [word: string, arrow: string]> = {
  CREDIT: ['收入', 'M17 7 7 17m0-8v8h8'],
  DEBIT: ['支出', 'M7 17 17 7M9 7h8v8'],
};
const other = ['变动', 'M12 4v16M8 8l4-4 4 4M8 16l4 4 4-4'] as const;

const RecordCard = ({ record }: { record: CrystalRecord }) => {
  const { title, direction, remark, amountText, amountYuan, timeText, bizId } = record;
  const [word, arrow] = directions[direction] ?? other;
  return (
    <article className={css.card} data-direction={direction}>
      <header>
        <svg viewBox="0 0 24 24" aria-hidden="true">
          <path d={arrow} />
        </svg>
        <div className="grow">
          <h2>{title}</h2>
          <small>{word}</small>
        </div>
        <p className="num">
          <b>{amountText}</b>
          <small>
            {crystals}
            {amountYuan !== undefined && ` 折合 ¥${Math.abs(amountYuan).toFixed(2)}`}
          </small>
        </p>
      </header>
      {remark && remark !== title && <p className={css.remark}>{remark}</p>}
      {(timeText || bizId) && (
        <footer className="num">
          {timeText && <time>{timeText}</time>}
          {bizId && <span>关联单号：{bizId}</span>}
        </footer>
      )}
    </article>
  );
};
