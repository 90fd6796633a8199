import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { PictureGrid } from '@/app/core/widgets/picture/picture_grid';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import { settings } from '@/settings';
import cards from '../../cards.module.css';
import { HealthReportDetailController } from '../controllers/health_report_detail_controller';
import css from './health_report_pages.module.css';

export function HealthReportDetailView() {
  const { report } = useController(HealthReportDetailController);
  return (
    <div className={`screen ${cards.page}`}>
      <CommonAppBar title="报告详情" />
      <ScrollView className="grow" onRefresh={report.refresh}>
        <LoadedView of={report} errorTexts={{ title: '报告详情获取失败，请稍后重试' }}>
          {({ title, displayDate, organizationName, fileUrls }) => (
            <div className={cards.stack}>
              <dl className={`${cards.card} ${css.facts}`}>
                <dt>报告名称</dt>
                <dd>{title}</dd>
                <dt>报告时间</dt>
                <dd className="num">{displayDate}</dd>
                <dt>机构名称</dt>
                <dd>{organizationName || settings.reportInstitution || '--'}</dd>
              </dl>
              {fileUrls.length > 0 ? (
                <PictureGrid pictures={fileUrls} />
              ) : (
                <EmptyState text="这份报告没有图片" />
              )}
            </div>
          )}
        </LoadedView>
      </ScrollView>
    </div>
  );
}
