import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { BackButton } from '@/app/core/widgets/back_button';
import { Icon } from '@/app/core/widgets/icon';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import { Tabs } from '@/app/core/widgets/tabs';
import arrow from '@/assets/images/arrow_right.svg?raw';
import cards from '../../cards.module.css';
import { HealthDeviceController } from '../controllers/health_device_controller';
import { DevicePicture } from '../widgets/device_picture';
import css from './device_pages.module.css';

/** The catalogue of devices that can be bound. */
export const HealthDeviceView = observer(function HealthDeviceView() {
  const { deviceCategories } = useController(HealthDeviceController);
  return (
    <div className={`screen ${cards.page}`}>
      <Bar />
      <ScrollView className="grow" onRefresh={deviceCategories.refresh}>
        <LoadedView of={deviceCategories} errorTexts={{ title: '设备分类加载失败', retryText: '点击重试' }}>
          {() => <Shelf />}
        </LoadedView>
      </ScrollView>
    </div>
  );
});

/** Shows the categories as tabs, in place of a title. */
const Bar = observer(function Bar() {
  const { deviceCategories, selectedCategory, switchCategory } = useController(HealthDeviceController);
  const all = deviceCategories.value ?? [];
  return (
    <header className={css.shelves}>
      <BackButton />
      {selectedCategory && (
        <Tabs
          words={all.map(({ categoryName }) => categoryName)}
          chosen={all.indexOf(selectedCategory)}
          onChoose={(tab) => switchCategory(all[tab]?.id ?? 0)}
        />
      )}
    </header>
  );
});

const Shelf = observer(function Shelf() {
  const { deviceCategories, selectedCategory, currentDevices, openDeviceProducts } =
    useController(HealthDeviceController);
  if (!selectedCategory)
    return (
      <EmptyState text="暂时没有可绑定的设备">
        <button type="button" className="btn low" onClick={deviceCategories.refresh}>
          重新加载
        </button>
      </EmptyState>
    );
  return (
    <>
      <div className={css.heading}>
        <h1>{selectedCategory.categoryName || '绑定设备'}</h1>
        <p>请选择您想绑定的设备</p>
      </div>
      {currentDevices.length === 0 && <EmptyState text="该分类暂无设备" />}
      <ul className={css.list}>
        {currentDevices.map((device) => (
          <li key={String(device.categoryId)} className={`panel ${css.card}`}>
            <button type="button" className="press" onClick={() => openDeviceProducts(device)}>
              <DevicePicture device={device} />
              <b className="grow cut">{device.name}</b>
              <Icon svg={arrow} size={18} />
            </button>
          </li>
        ))}
      </ul>
    </>
  );
});
