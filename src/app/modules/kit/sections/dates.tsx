import { useState } from 'react';
import { tapInRange, today } from '@/app/core/utils/days';
import { askDate, askDateRange, askMonth, askTime } from '@/app/core/widgets/date_sheet';
import { MonthGrid } from '@/app/core/widgets/month_grid';
import css from '../kit_view.module.css';

export const title = '日期与时间';

export default function Dates() {
  const [range, setRange] = useState({ start: today(), end: today() });
  const [chosen, setChosen] = useState(new Date(1990, 0, 31, 8, 30));
  const limits = { from: new Date(1900, 0, 1), until: today() };
  const sheets = {
    生日: () => askDate({ title: '选择生日', chosen, ...limits }),
    月份: () => askMonth({ title: '选择月份', chosen, ...limits }),
    时间: () => askTime({ title: '选择时间', chosen }),
  };
  const chooseRange = async () => {
    const years = { from: new Date(2020, 0, 1), until: new Date(2031, 11, 31) };
    setRange((await askDateRange({ title: '选择时间范围', chosen: range, ...years })) ?? range);
  };
  return (
    <div className={css.stack}>
      <div className="card" style={{ padding: '0 8px 8px' }}>
        <MonthGrid month={today()} range={range} onTap={(day) => setRange(tapInRange(range, day))} />
      </div>
      <div className={css.flow}>
        <button type="button" className="btn low" onClick={chooseRange}>
          起止日期
        </button>
        {Object.entries(sheets).map(([what, ask]) => (
          <button
            key={what}
            type="button"
            className="btn low"
            onClick={async () => setChosen((await ask()) ?? chosen)}
          >
            {what}
          </button>
        ))}
        <output aria-label="所选时间">{chosen.toLocaleString('zh-CN')}</output>
      </div>
    </div>
  );
}
