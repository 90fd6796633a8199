import type { ReactNode } from 'react';
import { Icon } from '@/app/core/widgets/icon';
import { Badge, KeptPages } from '@/app/core/widgets/tabs';
import css from './bottom_bar_tabs.module.css';

interface BarTab {
  word: string;
  /** The source of an SVG; `chosenIcon` replaces it while the tab is selected. */
  icon: string;
  chosenIcon: string;
  badge?: number;
}

interface Props {
  tabs: readonly BarTab[];
  chosen: number;
  onChoose: (tab: number) => void;
  children: (tab: number) => ReactNode;
}

/** A page with several tabs, and a bar at the bottom to switch between them. */
export const BottomBarTabs = ({ tabs, chosen, onChoose, children }: Props) => (
  <>
    <KeptPages words={tabs.map(({ word }) => word)} chosen={chosen} page={children} />
    <div className={css.tabs} role="tablist">
      {tabs.map(({ word, icon, chosenIcon, badge }, tab) => (
        <button
          key={word}
          type="button"
          role="tab"
          aria-selected={tab === chosen}
          onClick={() => onChoose(tab)}
        >
          <Icon svg={tab === chosen ? chosenIcon : icon} size={22} color="currentColor" />
          {word}
          <Badge count={badge} />
        </button>
      ))}
    </div>
  </>
);
