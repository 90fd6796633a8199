import { observer } from 'mobx-react-lite';
import { nav } from '@/app/core/navigation/navigator';
import { type DayRange, dayText, today } from '@/app/core/utils/days';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { askDateRange } from '@/app/core/widgets/date_sheet';
import { FormRow } from '@/app/core/widgets/element/form_row';
import { PickerSheet } from '@/app/core/widgets/picker_sheet';
import { Tabs } from '@/app/core/widgets/tabs';
import { soldPeriods } from '../controllers/sold_filter';
import type { SoldOrdersController } from '../controllers/sold_orders_controller';
import css from '../views/sales.module.css';

/** Chooses the days from which the orders come. */
export const showSoldFilter = (sold: SoldOrdersController) =>
  nav.sheet((close) => <FilterSheet sold={sold} close={close} />, { pullable: false });

const rangeText = (range?: DayRange) => range && `${dayText(range.start)} 至 ${dayText(range.end)}`;

const FilterSheet = observer(function FilterSheet({
  sold,
  close,
}: {
  sold: SoldOrdersController;
  close: () => void;
}) {
  const { filter, businessType } = sold;
  const row = (label: string, name: 'days' | 'ordered' | 'booked') => (
    <FormRow
      label={label}
      value={rangeText(filter[name])}
      hintText="选择日期"
      onTap={async () => {
        const year = today().getFullYear();
        const range = await askDateRange({
          title: label,
          from: new Date(year - 5, 0),
          until: new Date(year + 1, 11, 31),
          chosen: filter[name],
        });
        if (range) filter.setRange(name, range);
      }}
    />
  );
  const finish = () => {
    sold.search();
    close();
  };
  return (
    <PickerSheet
      title="订单筛选"
      fits
      footer={
        <footer className={css.ways}>
          <PrimaryBtn text="重置" size="big" primary="gray" onTap={filter.resetFilter} />
          <PrimaryBtn text="确定" size="big" onTap={finish} />
        </footer>
      }
    >
      <div className={css.filter}>
        {businessType === 'secondHand' ? (
          <>
            <Tabs
              look="segments"
              words={soldPeriods.map((months) => `${months}个月内`)}
              chosen={filter.days ? -1 : soldPeriods.indexOf(filter.months)}
              onChoose={(place) => filter.selectDateFilter(soldPeriods[place] ?? 1)}
            />
            {row('时间区间', 'days')}
          </>
        ) : (
          <>
            {row('下单时间', 'ordered')}
            {row('预约时间', 'booked')}
          </>
        )}
      </div>
    </PickerSheet>
  );
});
