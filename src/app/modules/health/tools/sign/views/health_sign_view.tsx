import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { measureWords, readAs } from '@/app/core/widgets/read_aloud';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { noValue } from '@/app/data/models/health/health_metric_detail_type';
import bmiChart from '@/assets/images/health_sign_chart_bmi.webp';
import heartChart from '@/assets/images/health_sign_chart_heart.webp';
import oxygenChart from '@/assets/images/health_sign_chart_oxygen.webp';
import pressureChart from '@/assets/images/health_sign_chart_pressure.webp';
import sugarChart from '@/assets/images/health_sign_chart_sugar.webp';
import bmi from '@/assets/images/health_sign_icon_bmi.webp';
import heart from '@/assets/images/health_sign_icon_heart.webp';
import oxygen from '@/assets/images/health_sign_icon_oxygen.webp';
import pressure from '@/assets/images/health_sign_icon_pressure.webp';
import sugar from '@/assets/images/health_sign_icon_sugar.webp';
import cards from '../../cards.module.css';
import { HealthSignController } from '../controllers/health_sign_controller';
import { TakenBy } from '../widgets/taken_by';
import css from './health_sign_pages.module.css';

const pictures: Record<string, { icon: string; chart: string }> = {
  心率: { icon: heart, chart: heartChart },
  血压: { icon: pressure, chart: pressureChart },
  血糖: { icon: sugar, chart: sugarChart },
  血氧: { icon: oxygen, chart: oxygenChart },
  BMI: { icon: bmi, chart: bmiChart },
};

export const HealthSignView = observer(function HealthSignView() {
  const { record, showHistory, openHistory } = useController(HealthSignController);
  return (
    <div className={`screen ${cards.page}`}>
      <CommonAppBar
        title="体征监测"
        actions={
          showHistory && (
            <button type="button" onClick={openHistory}>
              历史记录
            </button>
          )
        }
      />
      <ScrollView className="grow" onRefresh={record.refresh}>
        <LoadedView of={record}>
          {(check) => (
            <div className={cards.stack}>
              <header className={css.head}>
                <h2 className="num">{check.dateText}</h2>
                <TakenBy check={check} />
              </header>
              {check.overviewMetrics.map(({ label, value, unit }) => (
                <section key={label} className={`${cards.card} ${css.metric}`}>
                  <img src={pictures[label]?.icon} alt="" />
                  <div className="grow">
                    {label}
                    <p {...readAs(measureWords(`${value} ${unit}`))} className="num">
                      <b>{value}</b> {unit}
                    </p>
                  </div>
                  {value !== noValue && <img src={pictures[label]?.chart} alt="" />}
                </section>
              ))}
            </div>
          )}
        </LoadedView>
      </ScrollView>
    </div>
  );
});
