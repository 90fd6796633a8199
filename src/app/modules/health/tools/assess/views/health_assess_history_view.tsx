import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import avatar from '@/assets/images/health_assess_avatar.webp';
import cards from '../../cards.module.css';
import { RecordCard } from '../../record_card';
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
          empty={
            <EmptyState text="暂无健康评估记录">
              <small>下拉可刷新最新数据</small>
            </EmptyState>
          }
          itemBuilder={(assess) => (
            <RecordCard
              picture={<img src={avatar} alt="" />}
              title={
                <>
                  {assess.leaderName || '健康管家'}
                  {assess.leaderTitle && <span className={css.role}>{assess.leaderTitle}</span>}
                </>
              }
              note={assess.historyTimeText}
              onTap={() => openRecord(assess)}
            />
          )}
        />
      </ScrollView>
    </div>
  );
}
