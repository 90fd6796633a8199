import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { SearchLine } from '@/app/core/widgets/element/search_line';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import exam from '@/assets/images/health_report_exam.webp';
import cards from '../../cards.module.css';
import { RecordCard } from '../../record_card';
import { HealthReportController } from '../controllers/health_report_controller';
import css from './health_report_pages.module.css';

export function HealthReportView() {
  const { search, reports, submitSearch, refresh, openDetail, openUpload } =
    useController(HealthReportController);
  return (
    <div className={`screen ${cards.page}`}>
      <CommonAppBar
        title="健康报告"
        actions={
          <button type="button" onClick={openUpload}>
            添加 +
          </button>
        }
      />
      <div className={css.search}>
        <SearchLine controller={search} hintText="搜索报告" onSearch={submitSearch} submits />
      </div>
      <ScrollView className="grow" onRefresh={refresh}>
        <Heading />
        <InfiniteList
          list={reports}
          columns={1}
          gap={12}
          empty={
            <EmptyState text="暂无报告">
              <button type="button" className="btn mid" onClick={openUpload}>
                上传报告
              </button>
            </EmptyState>
          }
          errorTexts={{ title: '报告列表获取失败，请稍后重试' }}
          itemBuilder={(report) => (
            <RecordCard
              picture={<img src={exam} alt="" />}
              title={report.title}
              note={
                <>
                  <span className="cut">{report.organizationName || '体检报告'}</span>
                  <span>{report.displayDate}</span>
                </>
              }
              onTap={() => openDetail(report)}
            />
          )}
        />
      </ScrollView>
    </div>
  );
}

const Heading = observer(function Heading() {
  const { reports } = useController(HealthReportController);
  return reports.items.length > 0 && <h2 className={css.heading}>报告列表</h2>;
});
