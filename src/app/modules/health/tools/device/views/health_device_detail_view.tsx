import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Icon } from '@/app/core/widgets/icon';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import energy from '@/assets/images/health_device_energy.svg?raw';
import link from '@/assets/images/health_device_link.svg?raw';
import { HealthDeviceDetailController } from '../controllers/health_device_detail_controller';
import type { RingConnection } from '../controllers/ring_connection';
import { DevicePicture } from '../widgets/device_picture';
import css from './health_device_detail_view.module.css';

export const HealthDeviceDetailView = observer(function HealthDeviceDetailView() {
  const { device, ring, otherWearer, unbind } = useController(HealthDeviceDetailController);
  return (
    <div className="screen air">
      <CommonAppBar
        title="设备详情"
        backgroundColor="none"
        actions={
          device && (
            <button type="button" onClick={unbind}>
              解绑设备
            </button>
          )
        }
      />
      {device ? (
        <ScrollView className={`grow ${css.body}`}>
          <DevicePicture device={device} />
          <h2>{device.name}</h2>
          <section className="panel">
            {device.detailName && <p>型号：{device.detailName}</p>}
            <p>
              设备编号：<span className="num">{device.deviceCode || '--'}</span>
            </p>
            {ring && <Connection ring={ring} />}
            {otherWearer && (
              <p>
                正在为{otherWearer}测量，换人佩戴请先从{otherWearer}的设备中解绑
              </p>
            )}
          </section>
        </ScrollView>
      ) : (
        <EmptyState text="没有选择设备" />
      )}
    </div>
  );
});

const Connection = observer(function Connection({ ring }: { ring: RingConnection }) {
  const { isConnected, battery, connect, open } = ring;
  const isSearching = connect.isRunning || (open.isRunning && !isConnected);
  return (
    <div className={css.ring}>
      <span className="num">
        <Icon svg={energy} />
        {battery === undefined ? '--' : `${battery}%`}
      </span>
      {isConnected ? (
        <span>
          <Icon svg={link} />
          蓝牙已连接
        </span>
      ) : (
        <button type="button" className="btn low" aria-busy={isSearching} onClick={connect}>
          {isSearching && <i className="spin" />}
          {isSearching ? '正在连接' : '点击连接蓝牙'}
        </button>
      )}
    </div>
  );
});
