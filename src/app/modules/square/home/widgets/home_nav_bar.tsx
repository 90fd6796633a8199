import { observer } from 'mobx-react-lite';
import { squareChannels } from '@/app/core/navigation/main_tabs';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { Icon } from '@/app/core/widgets/icon';
import { PlaceButton } from '@/app/core/widgets/place_button';
import search from '@/assets/images/search.svg?raw';
import { channels, SquareHomeController } from '../controllers/square_home_controller';
import css from './home_nav_bar.module.css';

/** The square's top bar: place, channels and search. It has no background over films. */
export const HomeNavBar = observer(function HomeNavBar() {
  const { channel, onTabChanged, guideTargets } = useController(SquareHomeController);
  return (
    <header className={css.bar} data-film={channel === squareChannels.films}>
      <PlaceButton ref={guideTargets.place} className={css.place} />
      <div ref={guideTargets.channels} className={css.channels} role="tablist">
        {channels.map((name, i) => (
          <button
            key={name}
            type="button"
            role="tab"
            aria-selected={i === channel}
            onClick={() => onTabChanged(i)}
          >
            {name}
          </button>
        ))}
      </div>
      <button
        ref={guideTargets.search}
        type="button"
        className={css.search}
        aria-label="搜索"
        onClick={() => nav.push('/search/home')}
      >
        <Icon svg={search} color="currentColor" />
      </button>
    </header>
  );
});
