import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Icon } from '@/app/core/widgets/icon';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { askOption } from '@/app/core/widgets/option_sheet';
import { measureWords, readAs } from '@/app/core/widgets/read_aloud';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import type { HealthSignModel } from '@/app/data/models/health/health_sign';
import arrow from '@/assets/images/arrow_down.svg?raw';
import cards from '../../cards.module.css';
import { HealthSignHistoryController } from '../controllers/health_sign_history_controller';
import { TakenBy } from '../widgets/taken_by';
import css from './health_sign_pages.module.css';

export const HealthSignHistoryView = observer(function HealthSignHistoryView() {
  const history = useController(HealthSignHistoryController);
  const { records } = history;
  return (
    <div className={`screen ${cards.page}`}>
      <CommonAppBar title="体征监测" />
      <ScrollView className="grow" onRefresh={records.refresh}>
        <LoadedView of={records}>
          {(all) =>
            all.length > 0 ? (
              <Year />
            ) : (
              <EmptyState text="暂无体征检测记录">
                <small>下拉可刷新最新数据</small>
              </EmptyState>
            )
          }
        </LoadedView>
      </ScrollView>
    </div>
  );
});

const Year = observer(function Year() {
  const { years, selectedYear, filteredRecords, chooseYear } = useController(HealthSignHistoryController);
  const choose = async () => {
    const options = years.map((value) => ({ value, label: `${value}年` }));
    const chosen = await askOption({ title: '选择年份', options, chosen: selectedYear });
    if (chosen) chooseYear(chosen);
  };
  return (
    <div className={cards.stack}>
      <button
        type="button"
        className={`num ${css.year}`}
        aria-label={`${selectedYear}年，选择年份`}
        onClick={choose}
      >
        {selectedYear}
        <Icon svg={arrow} />
      </button>
      {filteredRecords.map((check, i) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two checks can be alike
        <Check key={i} check={check} />
      ))}
    </div>
  );
});

function Check({ check }: { check: HealthSignModel }) {
  const { openRecord } = useController(HealthSignHistoryController);
  const values = [
    ['血压', check.bloodPressureText],
    ['血糖', check.bloodSugarText],
    ['血氧', check.bloodOxygenText],
    ['心率', check.heartRateText],
  ];
  return (
    <button type="button" className={`press ${cards.card} ${css.check}`} onClick={() => openRecord(check)}>
      <span className={css.when}>
        <b className="num">{check.monthDayText}</b>
        <TakenBy check={check} />
      </span>
      <h2 className="cut">{check.title}</h2>
      <dl className="num">
        {values.map(([label, value = '']) => (
          <div key={label}>
            <dt>{label}</dt>
            <dd {...readAs(measureWords(value))}>{value}</dd>
          </div>
        ))}
      </dl>
    </button>
  );
}
