/*
 * Draws the top bar of the pet manager's home. `topTab` from the controller decides what it
 * offers: the assistant's tab has the button for the voice and the dots, while elsewhere the voice
 * button is left out and the add-friend picture opens the same menu. The voice setting belongs to
 * `speech`, so the button only shows and toggles it.
 */
import { observer } from 'mobx-react-lite';
import type { Ref } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { Icon } from '@/app/core/widgets/icon';
import { PlaceButton } from '@/app/core/widgets/place_button';
import { showPopupMenu } from '@/app/core/widgets/popup_menu';
import scan from '@/assets/images/health_quick_menu_scan.svg?raw';
import addFriend from '@/assets/images/pet/ic_menu_add_friend.svg?raw';
import createGroup from '@/assets/images/pet/ic_menu_create_group.svg?raw';
import more from '@/assets/images/pet/ic_more_dots.svg?raw';
import speaker from '@/assets/images/pet/ic_speaker.svg?raw';
import muted from '@/assets/images/pet/ic_speaker_mute.svg?raw';
import { PetManagerController } from '../controllers/pet_manager_controller';
import css from './home_header.module.css';

/** The resident's location, the switch for 小屿's voice, and the menu. */
export const HomeHeader = observer(function HomeHeader({ ref }: { ref: Ref<HTMLElement> }) {
  const { topTab, speech } = useController(PetManagerController);
  return (
    <header ref={ref} className={css.header}>
      <PlaceButton className={css.place} />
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
      <button type="button" aria-label="更多" onClick={() => showPopupMenu(menu)}>
        <Icon svg={topTab === 'assistant' ? more : addFriend} />
      </button>
    </header>
  );
});

/**
 * The same entries serve each tab. The header reads this constant only when its button is tapped,
 * long after the module has loaded, so it can be declared below the component.
 */
const menu = [
  { icon: createGroup, label: '创建群组', open: () => nav.push('/pet-manager/group-create') },
  { icon: addFriend, label: '添加好友', open: () => nav.push('/pet-manager/add-friend') },
  {
    icon: scan,
    label: '扫一扫',
    open: () => nav.push('/health/scan', { scanType: 'unified' }),
  },
];
