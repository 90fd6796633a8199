import { observer } from 'mobx-react-lite';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { BottomBtns } from '@/app/core/widgets/button/bottom_btn';
import {
  HealthPulseMeasurementController,
  measuringPage,
} from '../controllers/health_pulse_measurement_controller';

/** The button for the next step of a measurement, shared by both of its pages. */
export const MeasureButton = () => (
  <BottomBtns>
    <Next />
  </BottomBtns>
);

const Next = observer(function Next() {
  const page = useController(HealthPulseMeasurementController);
  const { stage, isMeasuring, isConnected, startMeasurement, stopMeasurement, uploadMeasurement, reconnect } =
    page;
  const button = (text: string, onClick?: () => void, look = '') => (
    <button
      type="button"
      className={`btn ${look}`}
      aria-busy={!onClick}
      data-deliberate={isMeasuring}
      onClick={onClick}
    >
      {(isMeasuring || !onClick) && <i className="spin" />}
      {text}
    </button>
  );
  if (isMeasuring) return button('停止测量', stopMeasurement);
  if (stage === 'reporting') return button('正在生成报告');
  if (stage === 'unsent')
    return (
      <>
        {button('重新测量', startMeasurement, 'quiet')}
        {button('重新上传', uploadMeasurement)}
      </>
    );
  if (stage !== 'broken') return button('开始测量', startMeasurement);
  return !isConnected && nav.current === measuringPage
    ? button('重新连接', reconnect)
    : button('重新测量', startMeasurement);
});
