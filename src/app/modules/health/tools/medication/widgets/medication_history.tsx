import { observer } from 'mobx-react-lite';
import type { MouseEvent } from 'react';
import { useController } from '@/app/core/navigation/use_controller';
import { askBelow } from '@/app/core/widgets/choice_menu';
import { SearchLine } from '@/app/core/widgets/element/search_line';
import { Icon } from '@/app/core/widgets/icon';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import type { HealthMedicationModel } from '@/app/data/models/health/health_medication';
import arrow from '@/assets/images/arrow_down.svg?raw';
import { HealthMedicationController } from '../controllers/health_medication_controller';
import css from './medication_history.module.css';
import { planText } from './plan_text';

const periods = [
  { value: 0, label: '全部时间' },
  { value: 1, label: '近1个月' },
  { value: 3, label: '近3个月' },
  { value: 6, label: '近6个月' },
];

/** The medicines that are no longer taken. */
export const MedicationHistory = observer(function MedicationHistory() {
  const { historyList, search, months, searchHistory, selectHistoryRecentMonths } =
    useController(HealthMedicationController);
  const choosePeriod = async ({ currentTarget }: MouseEvent) => {
    const chosen = await askBelow(currentTarget, { options: periods, chosen: months });
    if (chosen !== undefined) selectHistoryRecentMonths(chosen);
  };
  return (
    <>
      <div className={css.search}>
        <SearchLine controller={search} hintText="请搜索关键字" onSearch={searchHistory} submits />
        <button type="button" onClick={choosePeriod}>
          {periods.find(({ value }) => value === months)?.label}
          <Icon svg={arrow} />
        </button>
      </div>
      <ScrollView className="grow" onRefresh={historyList.refresh}>
        <LoadedView of={historyList}>
          {(plans) =>
            plans.length > 0 ? (
              <table className={css.table}>
                <thead>
                  <tr>
                    <th>药物名称</th>
                    <th>服用方案</th>
                    <th>起止时间</th>
                    <th>服用天数</th>
                  </tr>
                </thead>
                <tbody>
                  {plans.map((plan) => (
                    <Row key={String(plan.id)} plan={plan} />
                  ))}
                </tbody>
              </table>
            ) : (
              <EmptyState text="暂无历史用药" />
            )
          }
        </LoadedView>
      </ScrollView>
    </>
  );
});

const Row = observer(function Row({ plan }: { plan: HealthMedicationModel }) {
  const { drugName, dosePlanSummary, startDate, endDate, displayTakenDays } = plan;
  const parts = (dosePlanSummary.trim() || planText(plan)).split(/[,，]/).map((part) => part.trim());
  return (
    <tr>
      <td>{drugName || '--'}</td>
      <td>{parts.filter(Boolean).join('\n')}</td>
      <td className="num">{endDate ? `${startDate}\n至\n${endDate}` : startDate}</td>
      <td className="num">{displayTakenDays > 0 && `${displayTakenDays}天`}</td>
    </tr>
  );
});
