import { observer } from 'mobx-react-lite';
import { useMemo } from 'react';
import { useController, useEntry } from '@/app/core/navigation/use_controller';
import { dayText } from '@/app/core/utils/days';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Icon } from '@/app/core/widgets/icon';
import { LineChart } from '@/app/core/widgets/line_chart';
import { measureWords, readAs } from '@/app/core/widgets/read_aloud';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { Tabs } from '@/app/core/widgets/tabs';
import { useAutoRetry } from '@/app/core/widgets/use_auto_retry';
import { useBack } from '@/app/core/widgets/use_back';
import { figure, type HealthChart, readingsOf } from '@/app/data/models/health/health_chart';
import {
  type HealthMetricDetailType,
  healthMetrics,
} from '@/app/data/models/health/health_metric_detail_type';
import arrow from '@/assets/images/arrow_down.svg?raw';
import calendar from '@/assets/images/health_warning_date_design.svg?raw';
import mascot from '@/assets/images/pet.webp';
import { HealthMetricDetailController } from '../controllers/health_metric_detail_controller';
import css from './health_metric_detail_view.module.css';

const slashed = (day: Date) => dayText(day).replaceAll('-', '/');

/** One metric of a member: its latest value and a chart. */
export const HealthMetricDetailView = observer(function HealthMetricDetailView() {
  const page = useController(HealthMetricDetailController);
  const { metric, currentRange, availableRanges, selectedDateRange, latest, isOlder, earlierDay } = page;
  const { unit } = healthMetrics[metric];
  return (
    <div className={`screen ${css.page}`}>
      <Bar />
      <ScrollView className="grow" inert={page.isMetricMenuOpen} onRefresh={page.refresh}>
        <section className={css.latest}>
          <p {...readAs(measureWords(`${latest} ${unit}`))}>
            <b className="num">{latest}</b> {unit}
          </p>
          {isOlder ? (
            <small>最近一次测量，不在所选日期内</small>
          ) : (
            earlierDay && <small className="num">最近一次测量：{shortLabel(earlierDay, false)}</small>
          )}
          <button type="button" className="press num" onClick={page.openDateRangePicker}>
            <Icon svg={calendar} color="currentColor" label="时间范围" />
            {`${slashed(selectedDateRange.start)} - ${slashed(selectedDateRange.end)}`}
          </button>
          <img src={mascot} alt="" />
        </section>
        <section className={css.card}>
          <Tabs
            look="segments"
            words={availableRanges}
            chosen={currentRange ? availableRanges.indexOf(currentRange) : -1}
            onChoose={(tab) => page.updateRange(availableRanges[tab] ?? '周')}
          />
          <Chart />
        </section>
      </ScrollView>
      <Menu />
    </div>
  );
});

const Bar = observer(function Bar() {
  const { metric, isMetricMenuOpen, toggleMetricMenu } = useController(HealthMetricDetailController);
  const entry = useEntry();
  return (
    <CommonAppBar
      // Also leaves the page while the menu is open; the phone's back key closes the menu first.
      onBack={() => entry.close()}
      title={
        <button
          type="button"
          className={css.title}
          aria-expanded={isMetricMenuOpen}
          onClick={toggleMetricMenu}
        >
          {healthMetrics[metric].title}
          <Icon svg={arrow} color="currentColor" />
        </button>
      }
    />
  );
});

const Chart = observer(function Chart() {
  const { chart, metric, currentRange, hasEarlierDaysInYear, updateRange, openDateRangePicker } =
    useController(HealthMetricDetailController);
  const { value } = chart;
  useAutoRetry(chart.error !== '', chart.refresh);
  if (value && value.points.length > 0) {
    return <Lines chart={value} metric={metric} isOneDay={currentRange === '日'} />;
  }
  return (
    <div className={css.without}>
      <LineChart lines={[]} points={[]} figure={figure} words={() => ''} bubble={() => null} />
      {chart.isLoading && <i className="spin teal" role="img" aria-label="加载中" />}
      {chart.error && (
        <p role="alert">
          {chart.error}
          <button type="button" className="btn low" onClick={chart.refresh}>
            重试
          </button>
        </p>
      )}
      {value && !chart.isLoading && (
        <p>
          这段时间还没有数据
          {hasEarlierDaysInYear ? (
            <button type="button" className="btn low" onClick={() => updateRange('年')}>
              看看今年
            </button>
          ) : (
            <button type="button" className="btn low" onClick={openDateRangePicker}>
              换个时间
            </button>
          )}
        </p>
      )}
    </div>
  );
});

interface LinesProps {
  chart: HealthChart;
  metric: HealthMetricDetailType;
  isOneDay: boolean;
}

function Lines({ chart, metric, isOneDay }: LinesProps) {
  const points = useMemo(
    () => chart.points.map(({ label, values }) => ({ label: shortLabel(label, isOneDay), values })),
    [chart, isOneDay],
  );
  return (
    <>
      <LineChart
        lines={chart.lines}
        points={points}
        // The scale leaves room below low values, but nobody walks -2000 steps.
        figure={(value) => (metric === 'steps' && value < 0 ? '' : figure(value))}
        words={(point) => wordsOf(chart, metric, point)}
        bubble={(point) => <Reading chart={chart} metric={metric} point={point} />}
      />
      <p className={css.legend}>
        {chart.lines.map((name) => (
          <span key={name}>{name}</span>
        ))}
      </p>
    </>
  );
}

/** "2026-05-13" as 05/13, "2026-05" as 5月; within one day only the time. */
function shortLabel(label: string, isOneDay: boolean): string {
  const [, month, day, time] = /^\d{4}-(\d\d)(?:-(\d\d))?(?:[ T](\d\d:\d\d))?/.exec(label) ?? [];
  if (!month) return label;
  if (!day) return `${Number(month)}月`;
  return isOneDay && time ? time : `${month}/${day}`;
}

function wordsOf({ points, lines }: HealthChart, metric: HealthMetricDetailType, point: number): string {
  const read = points[point];
  if (!read) return '';
  const readings = readingsOf(read, lines, metric).map(({ name, value, unit }) =>
    measureWords(`${name} ${value} ${unit}`),
  );
  return [read.label, ...readings].join('，');
}

interface ReadingProps {
  chart: HealthChart;
  metric: HealthMetricDetailType;
  point: number;
}

function Reading({ chart, metric, point }: ReadingProps) {
  const touched = chart.points[point];
  if (!touched) return null;
  return (
    <div className={css.reading}>
      <small className="num">{touched.label.replaceAll('-', '/')}</small>
      {readingsOf(touched, chart.lines, metric).map(({ name, value, unit }) => (
        <p key={name}>
          {name}
          <b className="num">{value}</b>
          {unit}
        </p>
      ))}
    </div>
  );
}

const Menu = observer(function Menu() {
  const { metric, isMetricMenuOpen, closeMetricMenu, switchMetric } = useController(
    HealthMetricDetailController,
  );
  useBack(isMetricMenuOpen, closeMetricMenu);
  if (!isMetricMenuOpen) return null;
  return (
    <div className={css.menu}>
      <button type="button" className={css.veil} aria-label="收起" onClick={closeMetricMenu} />
      <nav>
        <Bar />
        <ul>
          {Object.entries(healthMetrics).map(([name, { title }]) => (
            <li key={name}>
              <button
                type="button"
                aria-pressed={name === metric}
                onClick={() => switchMetric(name as HealthMetricDetailType)}
              >
                {title}
                <i />
              </button>
            </li>
          ))}
        </ul>
      </nav>
    </div>
  );
});
