import { observer } from 'mobx-react-lite';
import type { Ref } from 'react';
import { type Close, nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { services } from '@/app/core/services';
import { showBottomLocation } from '@/app/core/widgets/bottom_location';
import { Icon } from '@/app/core/widgets/icon';
import { AppLocationService } from '@/app/data/services/app_location_service';
import scan from '@/assets/images/health_quick_menu_scan.svg?raw';
import pin from '@/assets/images/pet/ic_location.svg?raw';
import addFriend from '@/assets/images/pet/ic_menu_add_friend.svg?raw';
import createGroup from '@/assets/images/pet/ic_menu_create_group.svg?raw';
import more from '@/assets/images/pet/ic_more_dots.svg?raw';
import speaker from '@/assets/images/pet/ic_speaker.svg?raw';
import muted from '@/assets/images/pet/ic_speaker_mute.svg?raw';
import { PetManagerController } from '../controllers/pet_manager_controller';
import css from './home_header.module.css';

/** Where the resident is, whether 小屿 speaks, and what can be added. */
export const HomeHeader = observer(function HomeHeader({ ref }: { ref: Ref<HTMLElement> }) {
  const { topTab, speech } = useController(PetManagerController);
  return (
    <header ref={ref} className={css.header}>
      <button type="button" className={`place ${css.place}`} onClick={choosePlace}>
        <Icon svg={pin} />
        <span className="cut">
          <PlaceName />
        </span>
      </button>
      {topTab === 'assistant' && (
        <button
          type="button"
          aria-label="语音播报"
          aria-pressed={speech.ttsEnabled}
          onClick={speech.toggleTts}
        >
          <Icon key={String(speech.ttsEnabled)} svg={speech.ttsEnabled ? speaker : muted} />
        </button>
      )}
      <button type="button" aria-label="更多" onClick={openAddMenu}>
        <Icon svg={topTab === 'assistant' ? more : addFriend} />
      </button>
    </header>
  );
});

const PlaceName = observer(function PlaceName() {
  const service = services.maybe(AppLocationService);
  if (!service) return '当前位置';
  if (service.isLocating && !service.hasFreshLocation) return '定位中...';
  if (!service.location) return '选择位置';
  const { poiName, street, district, city } = service.location;
  return [poiName, street, district, city].map((name) => name.trim()).find(Boolean) ?? '当前位置';
});

function choosePlace() {
  const service = services.maybe(AppLocationService);
  showBottomLocation(service?.location, (place) => service?.updateLocation(place));
}

const menu = [
  { icon: createGroup, label: '创建群组', open: () => nav.push('/pet-manager/group-create') },
  { icon: addFriend, label: '添加好友', open: () => nav.push('/pet-manager/add-friend') },
  {
    icon: scan,
    label: '扫一扫',
    open: () => nav.push('/health/scan', { scanType: 'unified', scanContext: 'pet' }),
  },
];

async function openAddMenu() {
  const choice = await nav.dialog<(typeof menu)[number]>((close) => <AddMenu close={close} />);
  choice?.open();
}

const AddMenu = ({ close }: { close: Close<(typeof menu)[number]> }) => (
  <div className={css.menu}>
    {menu.map((item) => (
      <button key={item.label} type="button" onClick={() => close(item)}>
        <Icon svg={item.icon} />
        {item.label}
      </button>
    ))}
  </div>
);
