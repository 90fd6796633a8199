import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { FallbackPicture } from '@/app/core/widgets/fallback_picture';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import type { HealthSelfExamRecordModel } from '@/app/data/models/health/health_self_exam_record';
import cards from '../../cards.module.css';
import { RecordCard } from '../../record_card';
import { HealthSelfExamRecordsController } from '../controllers/health_self_exam_records_controller';
import { examWords } from '../exams';
import css from './health_self_exam_records_view.module.css';

export function HealthSelfExamRecordsView() {
  const { exam, records, openRecordDetail } = useController(HealthSelfExamRecordsController);
  const { short, icon } = examWords[exam];
  return (
    <div className={`screen ${cards.page}`}>
      <CommonAppBar title={`${short}记录`} />
      <ScrollView className="grow" onRefresh={records.refresh}>
        <InfiniteList
          list={records}
          columns={1}
          gap={12}
          empty={
            <EmptyState text="暂无记录">
              <small>下拉可刷新最新检测报告</small>
            </EmptyState>
          }
          errorTexts={{ title: '记录获取失败，请稍后重试' }}
          itemBuilder={(record: HealthSelfExamRecordModel) => (
            <RecordCard
              picture={<FallbackPicture src={record.imageUrl} fallback={icon} className={css.photo} />}
              title={record.title}
              text={record.content}
              note={`检测时间：${record.detectTime || '--'}`}
              onTap={() => openRecordDetail(record)}
            />
          )}
        />
      </ScrollView>
    </div>
  );
}
