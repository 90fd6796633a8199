import { observer } from 'mobx-react-lite';
import type { Ref } from 'react';
import { useController } from '@/app/core/navigation/use_controller';
import { Icon } from '@/app/core/widgets/icon';
import { length } from '@/app/core/widgets/length';
import { measureWords, readAs } from '@/app/core/widgets/read_aloud';
import { ErrorState } from '@/app/core/widgets/states';
import { useAutoRetry } from '@/app/core/widgets/use_auto_retry';
import type { HomeMetric } from '@/app/data/models/health/health_home_data_model';
import { healthMetrics, noValue } from '@/app/data/models/health/health_metric_detail_type';
import figure from '@/assets/images/health_figure.webp';
import rings from '@/assets/images/health_figure_rings.webp';
import glow from '@/assets/images/health_figure_rings_light.webp';
import arrow from '@/assets/images/push_icon.svg?raw';
import { HealthHomeController } from '../controllers/health_home_controller';
import css from './health_overview.module.css';

const columns: Record<string, HomeMetric[]> = {
  left: ['bloodPressure', 'bloodOxygen', 'temperature', 'steps'],
  right: ['bloodSugar', 'heartRate', 'sleep'],
};

/** Captions on the figure, with their distance from the top in design units. */
const captions = { '五  运  六  气': 298, '精 气 神   藏象   经络   穴位': 362, '基 础 数 据': 429 };

interface Props {
  ref: Ref<HTMLElement>;
  score: Ref<HTMLParagraphElement>;
}

/** The selected member's latest values, arranged around a human figure. */
export const HealthOverview = observer(function HealthOverview({ ref, score }: Props) {
  const { homeData, selectedRelationId, loadPage } = useController(HealthHomeController);
  const hasFailed = Boolean(homeData?.error) && !homeData?.value;
  const points = homeData?.value?.healthScore ?? noValue;
  return (
    <section ref={ref} className={css.overview} aria-busy={homeData?.isLoading}>
      <img className={css.glow} src={glow} alt="" />
      <img className={css.figure} src={figure} alt="" data-faded={hasFailed} />
      <img className={css.rings} src={rings} alt="" />
      {Object.entries(captions).map(([caption, top]) => (
        <span key={caption} style={{ top: length(top) }} aria-hidden>
          {caption}
        </span>
      ))}
      {hasFailed && homeData ? (
        <div className={css.failed}>
          <ErrorState title="健康数据加载失败" reason={homeData.error} onRetry={loadPage} />
        </div>
      ) : (
        Object.entries(columns).map(([side, metrics]) => (
          // The id in the key replays the entry animation when another member is selected.
          <div key={`${side} ${selectedRelationId}`} className={css.column} data-side={side}>
            {metrics.map((metric) => (
              <Metric key={metric} metric={metric} />
            ))}
          </div>
        ))
      )}
      <Hint />
      <p ref={score} className={css.score} {...readAs(`健康分${points}分`)}>
        健康分<b className="num">{points}</b>分
      </p>
    </section>
  );
});

/** Says that a member has no values, or old ones, and what to do about it. */
const Hint = observer(function Hint() {
  const { homeData, selectedRelation, loadPage, openDevices } = useController(HealthHomeController);
  const { value, isLoading = false, error = '' } = homeData ?? {};
  useAutoRetry(value !== undefined && error !== '', loadPage);
  if (selectedRelation.isProvisional) {
    return (
      <button type="button" className={`press ${css.hint}`} onClick={loadPage}>
        已添加，正在同步数据，<b>刷新</b>
      </button>
    );
  }
  if (!value) return null;
  if (Object.values(value.values).every((one) => one === noValue)) {
    return (
      <button type="button" className={`press ${css.hint}`} onClick={openDevices}>
        暂无健康数据，<b>查看我的设备</b>
      </button>
    );
  }
  if (!isLoading && !error) return null;
  return (
    <button type="button" className={`press ${css.hint} ${css.late}`} disabled={isLoading} onClick={loadPage}>
      这是之前的数据，<b>{isLoading ? '正在更新' : '重试'}</b>
    </button>
  );
});

const Metric = observer(function Metric({ metric }: { metric: HomeMetric }) {
  const { homeData, onMetricTap } = useController(HealthHomeController);
  const { title, unit } = healthMetrics[metric];
  const value = homeData?.value?.values[metric];
  const isComing = homeData !== undefined && !homeData.value;
  return (
    <button
      type="button"
      className="num"
      aria-label={measureWords(isComing ? `${title} 加载中` : `${title} ${value ?? noValue} ${unit}`)}
      onClick={() => onMetricTap(metric)}
    >
      {isComing ? <i className="bone" /> : <b data-long={(value?.length ?? 0) > 6}>{value ?? noValue}</b>}
      <small>{unit}</small>
      <em>
        {title}
        <Icon svg={arrow} />
      </em>
    </button>
  );
});
