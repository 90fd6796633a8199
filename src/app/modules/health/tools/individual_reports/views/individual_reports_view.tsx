import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { useController } from '@/app/core/navigation/use_controller';
import { asMap, type Json } from '@/app/core/utils/json_value';
import type { Loaded } from '@/app/core/utils/loaded';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { FallbackPicture } from '@/app/core/widgets/fallback_picture';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { ProgressRing } from '@/app/core/widgets/progress_ring';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import { SwipedPages } from '@/app/core/widgets/swiped_pages';
import { Tabs } from '@/app/core/widgets/tabs';
import nobody from '@/assets/images/scan_friend_assets/profile_art.webp';
import cards from '../../cards.module.css';
import { IndividualReportsLogic, textsOf } from '../controllers/individual_reports_logic';
import css from './individual_reports_view.module.css';

const tabs = ['体质分析', '五运六气', '调理建议'];

export const IndividualReportsView = observer(function IndividualReportsView() {
  const { title, name, avatar, score, tab, selectTab, constitution, chart, regulation } =
    useController(IndividualReportsLogic);
  const pages = [
    <Report key="constitution" of={constitution} empty="暂无体质分析" show={IndividualAnalysisView} />,
    <Report key="chart" of={chart} empty="暂无五运六气报告" show={IndividualReportView} />,
    <Report key="regulation" of={regulation} empty="暂无调理建议" show={IndividualRegulationView} />,
  ];
  return (
    <div className={`screen ${cards.page}`}>
      <CommonAppBar title={title} />
      <header className={css.head}>
        <FallbackPicture className="face" src={avatar} fallback={nobody} />
        <h2 className="grow cut">{name}</h2>
        <ProgressRing part={Number.parseFloat(score) / 100 || 0} size={96}>
          <b className="num" data-long={score.length > 3}>
            {score}
          </b>
          {score !== '--' && '分'}
          <small>健康分数</small>
        </ProgressRing>
      </header>
      <Tabs words={tabs} chosen={tab} onChoose={selectTab} pages={SwipedPages}>
        {(shown) => pages[shown]}
      </Tabs>
    </div>
  );
});

interface ReportProps {
  of: Loaded<Json>;
  empty: string;
  show: (report: Json) => ReactNode;
}

const Report = ({ of, empty, show }: ReportProps) => (
  <ScrollView className="grow" onRefresh={of.refresh}>
    <LoadedView of={of} errorTexts={{ title: '报告获取失败，请稍后重试' }}>
      {(report) =>
        Object.keys(report).length > 0 ? (
          <div className={cards.stack}>
            <section className={`${cards.card} ${css.report}`}>{show(report)}</section>
          </div>
        ) : (
          <EmptyState text={empty} />
        )
      }
    </LoadedView>
  </ScrollView>
);

const Text = ({ title, texts }: { title: string; texts: string[] }) => (
  <>
    <h3>{title}</h3>
    <p>{texts.join('、') || '--'}</p>
  </>
);

const IndividualAnalysisView = ({ constitutionType, characteristics, diseaseTendency }: Json) => (
  <>
    <h3>体征辩证</h3>
    <p className={css.type}>{textsOf(constitutionType).join('、') || '--'}</p>
    <Text title="体质分析" texts={textsOf(characteristics)} />
    <h3>典型特征</h3>
    <div className={css.chips}>
      {textsOf(diseaseTendency).map((tendency) => (
        <span key={tendency}>{tendency}</span>
      ))}
    </div>
  </>
);

const facts = ['keZhuJiaLin', 'birthDate', 'currentZhuQi', 'currentKeYun', 'currentKeQi', 'currentZhuYun'];

const IndividualReportView = ({ birthAnalysis, svgChart }: Json) => (
  <>
    <h3>五运六气分析</h3>
    <ul>
      {facts.map((fact) => (
        <li key={fact}>{textsOf(asMap(birthAnalysis)[fact])}</li>
      ))}
    </ul>
    <Drawing title="五运图" svg={String(svgChart ?? '')} />
    <Drawing title="六气图" svg={String(svgChart ?? '')} />
  </>
);

/** An `<img>` only draws an SVG that names its namespace. */
const complete = (svg: string) =>
  svg.includes('xmlns=') ? svg : svg.replace(/<svg(?=[\s>])/, '<svg xmlns="http://www.w3.org/2000/svg"');

/** Shows the server's SVG as an `<img>`, where it can neither run scripts nor load anything. */
const Drawing = ({ title, svg }: { title: string; svg: string }) => (
  <>
    <h3>{title}</h3>
    {svg.includes('<svg') ? (
      <img src={`data:image/svg+xml;charset=utf-8,${encodeURIComponent(complete(svg.trim()))}`} alt={title} />
    ) : (
      <p>暂无图表</p>
    )}
  </>
);

const IndividualRegulationView = ({ exerciseAdvice, dietAdvice, emotionAdvice, lifestyleAdvice }: Json) => (
  <>
    <Text title="运动建议" texts={textsOf(exerciseAdvice)} />
    <Text title="饮食建议" texts={textsOf(dietAdvice)} />
    <Text title="外治建议" texts={[...textsOf(emotionAdvice), ...textsOf(lifestyleAdvice)]} />
  </>
);
