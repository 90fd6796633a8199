import { observer } from 'mobx-react-lite';
import type { MouseEvent } from 'react';
import { useController } from '@/app/core/navigation/use_controller';
import { askBelow } from '@/app/core/widgets/choice_menu';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Icon } from '@/app/core/widgets/icon';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import { useCentred } from '@/app/core/widgets/use_centred';
import type { HealthWarningRecordModel } from '@/app/data/models/health/health_warning_record';
import arrow from '@/assets/images/arrow_down.svg?raw';
import date from '@/assets/images/health_warning_date_design.svg?raw';
import place from '@/assets/images/health_warning_location_design.svg?raw';
import clock from '@/assets/images/health_warning_time.svg?raw';
import value from '@/assets/images/health_warning_value_design.svg?raw';
import { HealthWarningRecordsController } from '../controllers/health_warning_records_controller';
import css from './health_warning_records_view.module.css';

const statuses = [
  { value: 'ALL', label: '全部' },
  { value: 'NEW', label: '待处理' },
  { value: 'SURE', label: '处理中' },
  { value: 'END', label: '已处理' },
] as const;
type Status = (typeof statuses)[number]['value'];

export const HealthWarningRecordsView = observer(function HealthWarningRecordsView() {
  const { records, refreshList } = useController(HealthWarningRecordsController);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="预警记录" />
      <TopBar />
      <ScrollView className="grow" onRefresh={refreshList}>
        <InfiniteList
          list={records}
          columns={1}
          gap={14}
          empty={
            <EmptyState text="暂无预警记录">
              <small>下拉可刷新最新健康预警</small>
            </EmptyState>
          }
          errorTexts={{ title: '预警记录获取失败，请稍后重试' }}
          itemBuilder={(record: HealthWarningRecordModel) => <WarningCard record={record} />}
        />
      </ScrollView>
    </div>
  );
});

const TopBar = observer(function TopBar() {
  const { relations, selectedRelationId, relationCounts, warnStatus, selectRelation, selectWarnStatus } =
    useController(HealthWarningRecordsController);
  const row = useCentred<HTMLDivElement>(selectedRelationId);
  const choose = async ({ currentTarget }: MouseEvent) => {
    const chosen = await askBelow<Status>(currentTarget, { options: statuses, chosen: warnStatus ?? 'ALL' });
    if (chosen) selectWarnStatus(chosen === 'ALL' ? undefined : chosen);
  };
  return (
    <div className={css.top}>
      <div ref={row} className={css.members} role="tablist">
        {relations.map((relation) => {
          const count = relationCounts.get(relation.relationId);
          return (
            <button
              key={String(relation.relationId)}
              type="button"
              role="tab"
              aria-selected={relation.relationId === selectedRelationId}
              onClick={() => selectRelation(relation)}
            >
              <span>
                {relation.isSelf ? '本人' : relation.name}
                {count !== undefined && <small className="num">({count})</small>}
              </span>
            </button>
          );
        })}
      </div>
      <button type="button" className={css.status} onClick={choose}>
        {statuses.find((one) => one.value === (warnStatus ?? 'ALL'))?.label}
        <Icon svg={arrow} color="currentColor" />
      </button>
    </div>
  );
});

const WarningCard = observer(function WarningCard({ record }: { record: HealthWarningRecordModel }) {
  const { placeOf } = useController(HealthWarningRecordsController);
  const { title, warnMessageText, metricValue, handleResult, dateText, timeText } = record;
  return (
    <article className={`panel ${css.card}`}>
      <p className={`num ${css.time}`}>
        <Icon svg={clock} size={28} />
        {timeText}
      </p>
      <div className="grow">
        <h2 className="cut">{title}</h2>
        {warnMessageText && <p className={css.message}>{warnMessageText}</p>}
        <p className={`num ${css.value}`}>
          <Icon svg={value} />
          {metricValue}
        </p>
        <p>
          <Icon svg={place} />
          <span className="cut-2">{placeOf(record)}</span>
        </p>
        <p className="num">
          <Icon svg={date} />
          {dateText}
        </p>
        {handleResult && (
          <section>
            <h3>处理建议</h3>
            {handleResult}
          </section>
        )}
      </div>
    </article>
  );
});
