import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { SearchLine } from '@/app/core/widgets/element/search_line';
import { Icon } from '@/app/core/widgets/icon';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import arrow from '@/assets/images/arrow_right.svg?raw';
import exam from '@/assets/images/health_report_exam.webp';
import cards from '../../cards.module.css';
import { HealthReportController } from '../controllers/health_report_controller';
import css from './health_report_pages.module.css';

export function HealthReportView() {
  const { search, reports, submitSearch, openDetail, openUpload } = useController(HealthReportController);
  return (
    <div className={`screen ${cards.page}`}>
      <CommonAppBar
        title="健康报告"
        actions={
          <button type="button" onClick={openUpload}>
            添加
          </button>
        }
      />
      <div className={css.search}>
        <SearchLine controller={search} hintText="搜索报告" onSearch={submitSearch} />
      </div>
      <ScrollView className="grow" onRefresh={reports.refresh}>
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
          itemBuilder={(report) => (
            <button
              type="button"
              className={`press ${cards.card} ${css.report}`}
              onClick={() => openDetail(report)}
            >
              <img src={exam} alt="" />
              <span className="grow">
                <b className="cut">{report.title}</b>
                <small>
                  <span className="cut">{report.organizationName || '体检报告'}</span>
                  <span className="num">{report.displayDate}</span>
                </small>
              </span>
              <Icon svg={arrow} />
            </button>
          )}
        />
      </ScrollView>
    </div>
  );
}
