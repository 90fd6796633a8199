import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { FallbackPicture } from '@/app/core/widgets/fallback_picture';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { ProgressRing } from '@/app/core/widgets/progress_ring';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { Tabs } from '@/app/core/widgets/tabs';
import type {
  HealthWesternCheckDetailModel,
  HealthWesternCommonItem,
} from '@/app/data/models/health/health_western_check';
import nobody from '@/assets/images/scan_friend_assets/profile_art.webp';
import cards from '../../cards.module.css';
import {
  HealthWesternCheckDetailController,
  scorePart,
} from '../controllers/health_western_check_detail_controller';
import css from './health_western_check_pages.module.css';

type Report = HealthWesternCheckDetailModel;

const Texts = ({ items }: { items: HealthWesternCommonItem[] }) =>
  items.length > 0
    ? items.map(({ title, value }, i) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a report's lines never change places
        <Text key={i} title={title || '项目'} text={value} />
      ))
    : '暂无';

const Text = ({ title, text, none = '暂无' }: { title: string; text: string; none?: string }) => (
  <>
    <h3>{title}</h3>
    <p>{text || none}</p>
  </>
);

/** What was measured: name, normal range, value, verdict. */
const Values = ({ title, items }: { title: string; items: HealthWesternCommonItem[] }) => (
  <>
    <h3>{title}</h3>
    {items.length === 0 && <p>暂无</p>}
    <table className="num">
      <tbody>
        {items.map((item, i) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: as above
          <tr key={i}>
            <th scope="row">{item.title || '--'}</th>
            <td>{item.standard || '--'}</td>
            <td>{item.value || '--'}</td>
            <td data-off={item.isOff}>{item.result || '--'}</td>
          </tr>
        ))}
      </tbody>
    </table>
  </>
);

const Laboratory = ({ laboratoryReports: found }: Report) => (
  <>
    <Values title="血常规" items={found.CBCReport} />
    <Text title="血常规分析" text={found.CBCReportAnalysis} none="暂无分析" />
    <Values title="尿常规" items={found.urinalysisReport} />
    <Text title="尿常规分析" text={found.urinalysisReportAnalysis} none="暂无分析" />
    <Values title="生化检验" items={found.biochemistryReport} />
    <Text title="生化检验分析" text={found.biochemistryReportAnalysis} none="暂无分析" />
  </>
);

const Instruments = ({ instrumentTests: found }: Report) => (
  <>
    <Text title="CT报告分析" text={found.CTReportAnalysis} />
    <Text title="超声报告分析" text={found.ultrasoundReportAnalysis} />
    <Text title="核磁共振报告分析" text={found.NMRReportAnalysis} />
  </>
);

const parts = [
  { word: '体质分析', show: (report: Report) => <Texts items={report.constitutionAnalysis} /> },
  { word: '化验报告', show: Laboratory },
  { word: '仪器检测', show: Instruments },
  { word: '物理检测', show: (report: Report) => <Texts items={report.physicalExaminations} /> },
  { word: '调理建议', show: (report: Report) => <Texts items={report.healthRecommendations} /> },
];

export const HealthWesternCheckDetailView = observer(function HealthWesternCheckDetailView() {
  const { detail, tab, selectTab } = useController(HealthWesternCheckDetailController);
  return (
    <div className={`screen ${cards.page}`}>
      <CommonAppBar title="西医检测报告" />
      <ScrollView className="grow" onRefresh={detail.refresh}>
        <LoadedView of={detail} errorTexts={{ title: '西医检测报告获取失败，请稍后重试' }}>
          {(report) => (
            <div className={cards.stack}>
              <header className={`${cards.card} ${css.head}`}>
                <FallbackPicture src={report.avatar} fallback={nobody} />
                <h2 className="grow cut">{report.fileName || '用户'}</h2>
                <ProgressRing part={scorePart(report.totalScore)} size={96}>
                  <b className="num" data-long={/.{5}|\D.{3}/.test(report.totalScore)}>
                    {report.totalScore || '--'}
                  </b>
                  {report.totalScore && '分'}
                  {report.level && <small>{report.level}</small>}
                </ProgressRing>
              </header>
              <div className={css.tabs}>
                <Tabs words={parts.map(({ word }) => word)} chosen={tab} onChoose={selectTab} />
              </div>
              <section className={`${cards.card} ${css.found}`}>{parts[tab]?.show(report)}</section>
            </div>
          )}
        </LoadedView>
      </ScrollView>
    </div>
  );
});
