import { observer } from 'mobx-react-lite';
import { nav } from '@/app/core/navigation/navigator';
import { dayText, today } from '@/app/core/utils/days';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { Chips } from '@/app/core/widgets/chips';
import { askDate } from '@/app/core/widgets/date_sheet';
import { PickerSheet } from '@/app/core/widgets/picker_sheet';
import { type DaysName, soldPeriods } from '../controllers/sold_filter';
import type { SoldOrdersController } from '../controllers/sold_orders_controller';
import css from './sold_filter_sheet.module.css';

/** Filters the sold orders by date. */
export const showSoldFilter = (sold: SoldOrdersController) =>
  nav.sheet((close) => <FilterSheet sold={sold} close={close} />, { pullable: false });

const FilterSheet = observer(function FilterSheet({
  sold,
  close,
}: {
  sold: SoldOrdersController;
  close: () => void;
}) {
  const { filter, businessType } = sold;
  return (
    <PickerSheet
      title="订单筛选"
      fitsContent
      footer={
        <footer className={css.buttons}>
          <PrimaryBtn text="重置" size="big" look="quiet" onTap={sold.resetFilter} />
          <PrimaryBtn text="确定" size="big" onTap={() => sold.applyFilter() && close()} />
        </footer>
      }
    >
      <div className={css.filter}>
        {businessType === 'secondHand' ? (
          <>
            <h3>时间区间</h3>
            <Chips
              className={css.periods}
              label="时间区间"
              words={soldPeriods.map((months) => `${months}个月内`)}
              chosen={filter.months ? soldPeriods.indexOf(filter.months) : -1}
              onChoose={(place) => filter.selectDateFilter(soldPeriods[place] ?? 1)}
            />
            <Days sold={sold} name="created" hints={['起止时间', '截止时间']} />
          </>
        ) : (
          <>
            <h3>下单时间</h3>
            <Days sold={sold} name="ordered" hints={['开始日期', '结束日期']} />
            <h3>预约时间</h3>
            <Days sold={sold} name="booked" hints={['开始日期', '结束日期']} />
          </>
        )}
      </div>
    </PickerSheet>
  );
});

interface DaysProps {
  sold: SoldOrdersController;
  name: DaysName;
  hints: [string, string];
}

/** The first and the last day of a range. Either may stay empty. */
const Days = observer(function Days({ sold: { filter }, name, hints }: DaysProps) {
  const edges = ['start', 'end'] as const;
  return (
    <div className={css.days}>
      {edges.map((edge, i) => {
        const day = filter[name][edge];
        const year = today().getFullYear();
        return (
          <button
            key={edge}
            type="button"
            className="press num"
            data-hint={!day || undefined}
            onClick={async () => {
              const from = new Date(year - 5, 0);
              const until = new Date(year + 1, 11, 31);
              const picked = await askDate({ title: hints[i] as string, chosen: day, from, until });
              if (picked) filter.pickDate(name, edge, picked);
            }}
          >
            {day ? dayText(day).replaceAll('-', '.') : hints[i]}
          </button>
        );
      })}
    </div>
  );
});
