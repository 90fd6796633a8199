import { observer } from 'mobx-react-lite';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import {
  HealthPulseMeasurementController,
  measuringPage,
} from '../controllers/health_pulse_measurement_controller';
import css from './measure_button.module.css';

/** What comes next in a measurement; the same on both of its pages. */
export const MeasureButton = observer(function MeasureButton() {
  const page = useController(HealthPulseMeasurementController);
  const { stage, isMeasuring, isConnected, start, stop, report, reconnect } = page;
  if (stage === 'reporting')
    return (
      <div className={css.foot}>
        <button type="button" className="btn" aria-busy="true">
          <i className="spin" />
          正在生成报告
        </button>
      </div>
    );
  if (stage === 'unsent')
    return (
      <div className={css.foot}>
        <button type="button" className="btn quiet" onClick={start}>
          重新测量
        </button>
        <button type="button" className="btn" onClick={report}>
          重新上传
        </button>
      </div>
    );
  if (stage === 'broken' && !isConnected && nav.current === measuringPage)
    return (
      <div className={css.foot}>
        <button type="button" className="btn" onClick={reconnect}>
          重新连接
        </button>
      </div>
    );
  return (
    <div className={css.foot}>
      <button type="button" className="btn" onClick={isMeasuring ? stop : start}>
        {isMeasuring && <i className="spin" />}
        {isMeasuring ? '停止测量' : stage === 'broken' ? '重新测量' : '开始测量'}
      </button>
    </div>
  );
});
