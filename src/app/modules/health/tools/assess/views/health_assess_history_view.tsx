import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Icon } from '@/app/core/widgets/icon';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import avatar from '@/assets/images/health_assess_avatar.webp';
import arrow from '@/assets/images/health_assess_history_arrow.svg?raw';
import cards from '../../cards.module.css';
import { HealthAssessHistoryController } from '../controllers/health_assess_history_controller';
import css from './health_assess_pages.module.css';

export function HealthAssessHistoryView() {
  const { records, openRecord } = useController(HealthAssessHistoryController);
  return (
    <div className={`screen ${cards.page}`}>
      <CommonAppBar title="历史记录" />
      <ScrollView className="grow" onRefresh={records.refresh}>
        <InfiniteList
          list={records}
          columns={1}
          gap={12}
          empty={<EmptyState text="暂无健康评估记录，下拉可刷新最新数据" />}
          itemBuilder={(assess) => (
            <button
              type="button"
              className={`press ${cards.card} ${css.record}`}
              onClick={() => openRecord(assess)}
            >
              <img src={avatar} alt="" />
              <span className="grow">
                <span className="cut">
                  <b>{assess.leaderName || '健康管家'}</b>
                  <i />
                  {assess.leaderTitle}
                </span>
                <small className="num">{assess.historyTimeText}</small>
              </span>
              <Icon svg={arrow} size={18} />
            </button>
          )}
        />
      </ScrollView>
    </div>
  );
}
