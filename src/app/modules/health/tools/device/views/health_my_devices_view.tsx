import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Icon } from '@/app/core/widgets/icon';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import { Tabs } from '@/app/core/widgets/tabs';
import type { HealthDeviceItem } from '@/app/data/models/health/health_device_item';
import arrow from '@/assets/images/arrow_right.svg?raw';
import cards from '../../cards.module.css';
import { HealthDeviceController } from '../controllers/health_device_controller';
import { DevicePicture } from '../widgets/device_picture';
import css from './device_pages.module.css';

export const HealthMyDevicesView = observer(function HealthMyDevicesView() {
  const { relations, selectedRelationId, select, myDevices, myHomeDevices, openDeviceCatalog } =
    useController(HealthDeviceController);
  return (
    <div className={`screen ${cards.page}`}>
      <CommonAppBar
        title="我的设备"
        actions={
          <button type="button" onClick={openDeviceCatalog}>
            添加设备
          </button>
        }
      />
      {relations.length > 1 && (
        <div className={css.members}>
          <Tabs
            words={relations.map(({ name, relationship }) => name.trim() || relationship)}
            chosen={relations.findIndex(({ relationId }) => relationId === selectedRelationId)}
            onChoose={(tab) => select(relations[tab]?.relationId ?? 0)}
          />
        </div>
      )}
      <ScrollView className="grow" onRefresh={myDevices.refresh}>
        <LoadedView key={String(selectedRelationId)} of={myDevices}>
          {(devices) =>
            devices.length + myHomeDevices.length > 0 ? (
              <ul className={css.list}>
                {devices.map(bound)}
                {myHomeDevices.length > 0 && <li className={css.group}>居家设备</li>}
                {myHomeDevices.map(bound)}
              </ul>
            ) : (
              <EmptyState text="暂无已绑定设备">
                <small>绑定设备后，可在这里查看设备状态</small>
                <button type="button" className="btn mid" onClick={openDeviceCatalog}>
                  去添加设备
                </button>
              </EmptyState>
            )
          }
        </LoadedView>
      </ScrollView>
    </div>
  );
});

const bound = (device: HealthDeviceItem) => (
  <BoundDevice key={`${device.bindingId} ${device.deviceCode}`} device={device} />
);

function BoundDevice({ device }: { device: HealthDeviceItem }) {
  const { onTapDevice, unbind } = useController(HealthDeviceController);
  const { name, detailName, productModel, deviceCode } = device;
  // Two watches of one model only differ in their codes.
  const note = [name, productModel].includes(detailName) ? deviceCode : detailName;
  return (
    <li className={`panel ${css.card}`}>
      <button type="button" className="press" onClick={() => onTapDevice(device)}>
        <DevicePicture device={device} />
        <span className="grow">
          <b className="cut">{name}</b>
          <small className="num cut">{note}</small>
        </span>
      </button>
      <button type="button" className="btn quiet mini" data-deliberate onClick={() => unbind(device)}>
        解绑
      </button>
      <Icon svg={arrow} />
    </li>
  );
}
