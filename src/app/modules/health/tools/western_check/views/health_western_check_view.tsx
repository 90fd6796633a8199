import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Icon } from '@/app/core/widgets/icon';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import arrow from '@/assets/images/arrow_right.svg?raw';
import cards from '../../cards.module.css';
import { HealthWesternCheckController } from '../controllers/health_western_check_controller';
import css from './health_western_check_pages.module.css';

export function HealthWesternCheckView() {
  const { records, openRecord } = useController(HealthWesternCheckController);
  return (
    <div className={`screen ${cards.page}`}>
      <CommonAppBar title="西医检测记录" />
      <ScrollView className="grow" onRefresh={records.refresh}>
        <InfiniteList
          list={records}
          columns={1}
          gap={12}
          empty={<EmptyState text="暂无记录" />}
          itemBuilder={(record) => (
            <button
              type="button"
              className={`press ${cards.card} ${css.record}`}
              onClick={() => openRecord(record)}
            >
              <span className="grow">
                <b className="cut">{record.title}</b>
                <small className="num">{record.reportDate || '--'}</small>
              </span>
              <Icon svg={arrow} />
            </button>
          )}
        />
      </ScrollView>
    </div>
  );
}
