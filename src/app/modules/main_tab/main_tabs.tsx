import type { ComponentType } from 'react';
import type { Entry } from '@/app/core/navigation/entry';
import health from '@/assets/images/health_tab_health_d.svg?raw';
import healthChosen from '@/assets/images/health_tab_health_s.svg?raw';
import mall from '@/assets/images/health_tab_mall_d.svg?raw';
import mallChosen from '@/assets/images/health_tab_mall_s.svg?raw';
import mine from '@/assets/images/health_tab_mine_d.svg?raw';
import mineChosen from '@/assets/images/health_tab_mine_s.svg?raw';
import square from '@/assets/images/health_tab_square_d.svg?raw';
import squareChosen from '@/assets/images/health_tab_square_s.svg?raw';

/** What a tab shows. Its controllers live on the shell's entry. */
export interface TabPage {
  /** `active` while this is the tab in view: only then may it play, animate or record. */
  view: ComponentType<{ active?: boolean }>;
  binding?: (entry: Entry) => void;
}

interface MainTab {
  label: string;
  /** The raised middle button has a picture of its own. */
  icon?: { line: string; chosen: string };
  /** The page's background colour at its lower end, into which its content fades above the tab bar. */
  ground: string;
  page: () => Promise<{ default: TabPage }>;
}

export const mainTabs: MainTab[] = [
  {
    label: '健康',
    icon: { line: health, chosen: healthChosen },
    ground: 'var(--page)',
    page: () => import('@/app/modules/health/home/bindings/health_home_binding'),
  },
  {
    label: '本地商圈',
    icon: { line: mall, chosen: mallChosen },
    ground: 'var(--page-mall)',
    page: () => import('@/app/modules/local_mall/bindings/local_mall_binding'),
  },
  {
    label: '宠物管家',
    ground: 'var(--page)',
    page: () => import('@/app/modules/pet_manager/bindings/pet_manager_binding'),
  },
  {
    label: '社区广场',
    icon: { line: square, chosen: squareChosen },
    ground: 'var(--page-grey)',
    page: () => import('@/app/modules/square/home/bindings/square_home_binding'),
  },
  {
    label: '我的',
    icon: { line: mine, chosen: mineChosen },
    ground: 'var(--page-grey)',
    page: () => import('./bindings/mine_binding'),
  },
];
