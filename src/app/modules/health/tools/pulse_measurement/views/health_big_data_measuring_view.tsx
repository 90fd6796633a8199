import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Icon } from '@/app/core/widgets/icon';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import calm from '@/assets/brand/character/mood/calm.svg';
import worried from '@/assets/brand/character/mood/worried.svg';
import beat from '@/assets/images/health_pulse_beat.svg?raw';
import hand from '@/assets/images/health_pulse_hand.svg?raw';
import wrist from '@/assets/images/health_pulse_wrist.svg?raw';
import { HealthPulseMeasurementController } from '../controllers/health_pulse_measurement_controller';
import { MeasureButton } from '../widgets/measure_button';
import css from './health_big_data_measuring_view.module.css';

const steps = ['采集脉搏', '接收数据', '生成报告'];
/** The index of the current step; 3 when all are done. */
const reached = { starting: 0, collecting: 0, receiving: 1, reporting: 2, unsent: 2, broken: -1, idle: 3 };

/** Shown during a measurement: its progress, and how to keep still for it. */
export const HealthBigDataMeasuringView = observer(function HealthBigDataMeasuringView() {
  const { stage, problem, isMeasuring, pulseRate } = useController(HealthPulseMeasurementController);
  const runs = isMeasuring || stage === 'reporting';
  const step = reached[stage];
  return (
    <div className="screen air">
      <CommonAppBar title="测量中" backgroundColor="none" />
      <ScrollView className={`grow ${css.body}`}>
        <section className={css.now} aria-live="polite">
          <h2>{stage === 'broken' ? '测量未完成' : runs ? '测量进行中' : '测量完成'}</h2>
          <div
            className={css.meter}
            data-stage={runs ? 'runs' : stage}
            role="progressbar"
            aria-label="测量进度"
          >
            <i />
          </div>
          {problem ? (
            <p role="alert">{problem}</p>
          ) : (
            <ol className={css.steps}>
              {steps.map((name, i) => (
                <li key={name} data-state={i < step ? 'done' : i === step ? 'on' : undefined}>
                  <b>{i + 1}</b>
                  {name}
                </li>
              ))}
            </ol>
          )}
        </section>
        <div className={css.calm} data-runs={isMeasuring}>
          <i />
          <i />
          <i />
          <img src={problem ? worried : calm} alt="" />
          {runs && pulseRate > 0 && (
            <p>
              脉率 <b className="num">{pulseRate}</b> 次/分
            </p>
          )}
        </div>
        <section className={`panel ${css.guide}`}>
          <h2>测量指导说明</h2>
          <Instruction icon={hand} text="取下手腕佩戴的手表、手镯等配饰" />
          <Instruction icon={beat} text="测量过程中采取坐姿，身体放松，保持安静" />
          <Instruction icon={wrist} text="肘和腕放在平整桌面，高度与心位置齐平，避免手腕晃动" />
        </section>
      </ScrollView>
      <MeasureButton />
    </div>
  );
});

const Instruction = ({ icon, text }: { icon: string; text: string }) => (
  <p>
    <Icon svg={icon} />
    {text}
  </p>
);
