import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Icon } from '@/app/core/widgets/icon';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { Tabs } from '@/app/core/widgets/tabs';
import calm from '@/assets/brand/character/mood/calm.svg';
import link from '@/assets/images/health_device_link.svg?raw';
import hand from '@/assets/images/health_pulse_hand.svg?raw';
import person from '@/assets/images/health_sign_icon_manager.svg?raw';
import { HealthPulseMeasurementController } from '../controllers/health_pulse_measurement_controller';
import { MeasureButton } from '../widgets/measure_button';
import css from './health_pulse_measurement_view.module.css';

/** Connects the pulse-diagnosis device and starts a measurement. */
export const HealthPulseMeasurementView = observer(function HealthPulseMeasurementView() {
  const { openReports } = useController(HealthPulseMeasurementController);
  return (
    <div className="screen air">
      <CommonAppBar
        title="脉诊测量"
        backgroundColor="none"
        actions={
          <button type="button" onClick={openReports}>
            报告
          </button>
        }
      />
      <ScrollView className={`grow ${css.body}`}>
        <Device />
        <img className={css.calm} src={calm} alt="" />
        <Settings />
      </ScrollView>
      <MeasureButton />
    </div>
  );
});

const Device = observer(function Device() {
  const page = useController(HealthPulseMeasurementController);
  const { isConnected, isBusy, isMeasuring, connectedDeviceCode, problem, toggleConnection } = page;
  const ready = isMeasuring ? '正在测量，请保持安静' : '设备已就绪，可以开始测量';
  const hint = isConnected ? ready : '连接设备后即可开始测量';
  return (
    <section className={`panel ${css.device}`} data-connected={isConnected}>
      <i className={css.mark}>
        <Icon svg={link} color="currentColor" />
      </i>
      <div className="grow">
        <h2>
          设备状态<b>{isConnected ? '已连接' : '未连接'}</b>
        </h2>
        <p className="cut">
          设备编码：<span className="num">{connectedDeviceCode || '暂无'}</span>
        </p>
      </div>
      <p className={css.hint}>{problem || hint}</p>
      <button
        type="button"
        className={`btn low ${isConnected ? 'quiet' : ''}`}
        aria-label={isBusy ? '取消连接' : undefined}
        data-deliberate={isBusy}
        onClick={toggleConnection}
      >
        {isBusy ? <i className="spin" /> : isConnected ? '断开连接' : '点击连接'}
      </button>
    </section>
  );
});

const Settings = observer(function Settings() {
  const { person: measured, selectedHand, selectHand } = useController(HealthPulseMeasurementController);
  return (
    <section className={`panel ${css.settings}`}>
      <p>
        <Icon svg={person} color="currentColor" />
        被采集人
        <b className="cut">{measured.name}</b>
      </p>
      <div>
        <Icon svg={hand} color="currentColor" />
        选择测量手
        <div className={css.hands}>
          <Tabs
            look="segments"
            words={['左手', '右手']}
            chosen={selectedHand === 'left' ? 0 : 1}
            onChoose={(tab) => selectHand(tab === 0 ? 'left' : 'right')}
          />
        </div>
      </div>
    </section>
  );
});
