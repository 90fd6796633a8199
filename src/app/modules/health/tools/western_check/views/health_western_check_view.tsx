import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import cards from '../../cards.module.css';
import { RecordCard } from '../../record_card';
import { HealthWesternCheckController } from '../controllers/health_western_check_controller';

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
          endText="没有更多数据了"
          errorTexts={{ title: '西医检测记录获取失败，请稍后重试' }}
          itemBuilder={(record) => (
            <RecordCard
              title={record.title}
              note={record.reportDate || '--'}
              onTap={() => openRecord(record)}
            />
          )}
        />
      </ScrollView>
    </div>
  );
}
