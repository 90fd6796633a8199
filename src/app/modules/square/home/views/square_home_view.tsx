import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { MainTabs, squareChannels } from '@/app/core/navigation/main_tabs';
import { nav } from '@/app/core/navigation/navigator';
import { useController, useEntry } from '@/app/core/navigation/use_controller';
import { mainTabs } from '@/app/modules/main_tab/main_tabs';
import { squareTracker } from '../../behavior/square_behavior_tracker';
import { Discovery } from '../../discovery/views/discovery';
import { SquareHomeController } from '../controllers/square_home_controller';
import { HomeNavBar } from '../widgets/home_nav_bar';
import { SquareHomeGuideOverlay } from '../widgets/square_home_guide_overlay';
import { City } from './city';
import { FollowView } from './follow_view';
import css from './square_home_view.module.css';

const views = [FollowView, Discovery, City];

/** "社区广场": films, discoveries and posts of the neighbours. */
export const SquareHomeView = observer(function SquareHomeView({ active }: { active?: boolean }) {
  const { channel, version } = useController(SquareHomeController);
  const entry = useEntry();
  useEffect(() => {
    if (!active) return;
    const { squareChannel = squareChannels.discovery } = entry.find(MainTabs);
    squareTracker.showEmbeddedPage(squareChannel);
    return () => squareTracker.hideEmbeddedPage(mainTabs[entry.find(MainTabs).currentTab]?.label ?? '');
  }, [active, entry]);
  // The square may be open as a tab and as a page above it. Only the upper one shows its channel: no film plays twice.
  const isOnTop = entry === nav.pages.findLast(({ name }) => ['/main/tab', '/square/home'].includes(name));
  const Channel = views[channel] ?? Discovery;
  return (
    <div className={`screen ${css.page}`} data-film={channel === squareChannels.films}>
      <HomeNavBar />
      {isOnTop && <Channel key={`${channel} ${version}`} />}
      {active && <SquareHomeGuideOverlay />}
    </div>
  );
});
