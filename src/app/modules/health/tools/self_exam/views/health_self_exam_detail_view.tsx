import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { FallbackPicture } from '@/app/core/widgets/fallback_picture';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { ProgressRing } from '@/app/core/widgets/progress_ring';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { SwipedPages } from '@/app/core/widgets/swiped_pages';
import { Tabs } from '@/app/core/widgets/tabs';
import type { HealthSelfExamDetailModel } from '@/app/data/models/health/health_self_exam_detail';
import { TokenService } from '@/app/data/services/token_service';
import { HealthSelfExamDetailController } from '../controllers/health_self_exam_detail_controller';
import { examWords } from '../exams';
import css from './health_self_exam_detail_view.module.css';

export const HealthSelfExamDetailView = observer(function HealthSelfExamDetailView() {
  const { exam, report } = useController(HealthSelfExamDetailController);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar
        title={`${examWords[exam].short}详情`}
        actions={<img className={css.exam} src={examWords[exam].icon} alt="" />}
      />
      <LoadedView of={report} errorTexts={{ title: '详情获取失败，请稍后重试' }}>
        {(value) => <Report report={value} />}
      </LoadedView>
    </div>
  );
});

const Report = observer(function Report({ report }: { report: HealthSelfExamDetailModel }) {
  const { exam, tab, choose, report: loaded } = useController(HealthSelfExamDetailController);
  const { name, totalScore, level, bodyAnalysis, recognitionResult, healthAdvice } = report;
  const { userInfo } = TokenService.to;
  const pages = [bodyAnalysis, recognitionResult, healthAdvice];
  return (
    <>
      <section className={`panel ${css.score}`}>
        <FallbackPicture src={userInfo?.avatar ?? ''} fallback={examWords[exam].icon} />
        <b className="grow cut">{userInfo?.nickName || name || '--'}</b>
        <ProgressRing part={Number.parseFloat(totalScore) / 100 || 0} size={96} color="#ff9c4d">
          <b className="num" data-long={totalScore.length > 3}>
            {totalScore || '--'}
          </b>
          {totalScore && '分'}
          <small className="cut-2">{level || '健康分数'}</small>
        </ProgressRing>
      </section>
      <section className={`panel ${css.lines}`}>
        <Tabs
          words={['体质分析', examWords[exam].recognition, '调理建议']}
          chosen={tab}
          onChoose={choose}
          pages={SwipedPages}
        >
          {(shown) => (
            <ScrollView className="grow" onRefresh={loaded.refresh}>
              <Items items={pages[shown] ?? []} />
            </ScrollView>
          )}
        </Tabs>
      </section>
    </>
  );
});

const Items = ({ items }: { items: HealthSelfExamDetailModel['bodyAnalysis'] }) =>
  items.length === 0 ? (
    <p className="state">暂无详情</p>
  ) : (
    <dl>
      {items.map(({ title, value }) => (
        <div key={`${title} ${value}`}>
          <dt>{title || '--'}</dt>
          {value && <dd>{value}</dd>}
        </div>
      ))}
    </dl>
  );
