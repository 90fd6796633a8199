import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import cards from '../../cards.module.css';
import { HealthDeviceController } from '../controllers/health_device_controller';
import { DevicePicture } from '../widgets/device_picture';
import css from './device_pages.module.css';

/** The products of one kind, and which of them the member has. */
export const HealthDeviceProductsView = observer(function HealthDeviceProductsView() {
  const { catalogDevice, categoryProducts, refreshDisplayedDeviceProducts } =
    useController(HealthDeviceController);
  return (
    <div className={`screen ${cards.page}`}>
      <CommonAppBar title={catalogDevice?.name ?? '设备型号'} />
      <ScrollView className="grow" onRefresh={refreshDisplayedDeviceProducts}>
        <LoadedView of={categoryProducts}>{() => <Offers />}</LoadedView>
      </ScrollView>
    </div>
  );
});

const Offers = observer(function Offers() {
  const { displayedDeviceProducts, refreshDisplayedDeviceProducts, onTapDevice } =
    useController(HealthDeviceController);
  if (displayedDeviceProducts.length === 0)
    return (
      <EmptyState text="暂无可用型号，点击重试">
        <button type="button" className="btn low" onClick={refreshDisplayedDeviceProducts}>
          重试
        </button>
      </EmptyState>
    );
  return (
    <ul className={css.list}>
      {displayedDeviceProducts.map((device) => (
        <li key={`${device.productId} ${device.deviceCode}`} className={`panel ${css.card}`}>
          <button type="button" className="press" onClick={() => onTapDevice(device)}>
            <DevicePicture device={device} />
            <span className="grow">
              <b className="cut-2">{device.name}</b>
              <small className="num cut">{device.detailName}</small>
            </span>
            {device.isBound ? <em>已绑定</em> : <span className="btn low">绑定 +</span>}
          </button>
        </li>
      ))}
    </ul>
  );
});
