import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import type { Json } from '@/app/core/utils/json_value';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Icon } from '@/app/core/widgets/icon';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import { textOr } from '@/app/data/models/health/health_readers';
import beat from '@/assets/images/health_pulse_beat.svg?raw';
import cards from '../../cards.module.css';
import { RecordCard } from '../../record_card';
import { HealthPulseReportListController } from '../controllers/health_pulse_report_list_controller';
import css from './health_pulse_report_list_view.module.css';

const titleOf = textOr('脉诊报告')('name', 'title', 'reportName');
const timeOf = textOr('')('reportCreateTime', 'createTime', 'reportDate');
const handOf = textOr('')('handPart', 'hand');
const isComplete = ({ isCompleteReport, status }: Json) =>
  isCompleteReport === true || String(status) === '1';

export const HealthPulseReportListView = observer(function HealthPulseReportListView() {
  const { reports } = useController(HealthPulseReportListController);
  return (
    <div className={`screen ${cards.page}`}>
      <CommonAppBar title="脉诊报告" />
      <ScrollView className="grow" onRefresh={reports.refresh}>
        <LoadedView of={reports}>
          {(rows) =>
            rows.length > 0 ? (
              <div className={cards.stack}>
                {rows.map((row, i) => (
                  <ReportCard key={String(row.id ?? i)} row={row} />
                ))}
              </div>
            ) : (
              <EmptyState text="暂无脉诊报告" />
            )
          }
        </LoadedView>
      </ScrollView>
    </div>
  );
});

const ReportCard = observer(function ReportCard({ row }: { row: Json }) {
  const { opening, openReport } = useController(HealthPulseReportListController);
  return (
    <RecordCard
      picture={
        <i className={css.mark}>
          <Icon svg={beat} />
        </i>
      }
      title={titleOf(row)}
      note={[timeOf(row), handOf(row)].filter(Boolean).join(' · ')}
      state={
        opening === row ? (
          <span className="spin teal" />
        ) : (
          <em className={css.state} data-complete={isComplete(row)}>
            {isComplete(row) ? '已完成' : '查看'}
          </em>
        )
      }
      onTap={() => openReport(row)}
    />
  );
});
