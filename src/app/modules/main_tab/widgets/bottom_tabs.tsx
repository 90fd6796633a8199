import { observer } from 'mobx-react-lite';
import { useLayoutEffect, useRef, useState } from 'react';
import { assistantTab, MainTabs, squareChannels, squareTab } from '@/app/core/navigation/main_tabs';
import { useController } from '@/app/core/navigation/use_controller';
import { unit } from '@/app/core/theme/scaling';
import { Icon } from '@/app/core/widgets/icon';
import centre from '@/assets/images/health_tab_pet.webp';
import { mainTabs } from '../main_tabs';
import { bottomNavOutline } from './bottom_nav_outline';
import css from './bottom_tabs.module.css';

/** The tab bar, with the raised button of 小屿 in the middle. */
export const BottomTabs = observer(function BottomTabs() {
  const { currentTab, squareChannel, changeTab, guideTargets } = useController(MainTabs);
  const isOverFilm = currentTab === squareTab && squareChannel === squareChannels.films;
  const barRef = useRef<HTMLDivElement>(null);
  const [outline, setOutline] = useState('');

  useLayoutEffect(() => {
    const bar = barRef.current;
    if (!bar) return;
    const observer = new ResizeObserver(() =>
      setOutline(bottomNavOutline(bar.clientWidth, bar.clientHeight, unit.w)),
    );
    // `border-box` includes the padding, and thereby the bottom inset, which phones may report late.
    observer.observe(bar, { box: 'border-box' });
    return () => observer.disconnect();
  }, []);

  return (
    <nav ref={guideTargets.tabArea} className={css.area} aria-label="主菜单" data-deliberate>
      <i className={css.melt} style={{ color: isOverFilm ? 'transparent' : mainTabs[currentTab]?.ground }} />
      <svg className={css.outline} aria-hidden="true">
        <path d={outline} />
      </svg>
      <div ref={barRef} className={css.bar}>
        {mainTabs.map(({ label, icon }, tab) => (
          <button
            key={label}
            type="button"
            className={css.tab}
            aria-current={tab === currentTab ? 'page' : undefined}
            onClick={() => changeTab(tab)}
          >
            {icon ? (
              <span className={css.icon}>
                <Icon svg={icon.line} />
                <Icon svg={icon.chosen} />
              </span>
            ) : (
              <span className={css.gap} />
            )}
            {label}
          </button>
        ))}
      </div>
      <button
        ref={guideTargets.centreButton}
        type="button"
        className={css.centre}
        // Hidden from screen readers, as its label in the bar is a button that does the same.
        aria-hidden="true"
        tabIndex={-1}
        data-chosen={currentTab === assistantTab || undefined}
        onClick={() => changeTab(assistantTab)}
      >
        <img src={centre} alt="" />
      </button>
    </nav>
  );
});
