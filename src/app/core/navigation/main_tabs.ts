import { makeAutoObservable, observableRef } from 'mobx';
import { createContext, createRef } from 'react';
import { nav } from './navigator';

export const mallTab = 1;
export const assistantTab = 2;
export const squareTab = 3;
export const mineTab = 4;

/** The channels of the square's tab: 视频, 发现 and 图文. */
export const squareChannels = { films: 0, discovery: 1, posts: 2 };

/**
 * The selected one of the five main tabs: 0 health, 1 local mall, 2 assistant, 3 square, 4 mine. Pages above the tabs
 * find it with `entry.find(MainTabs)`. The tabs themselves are in `modules/main_tab`.
 */
export class MainTabs {
  currentTab = assistantTab;
  /** One of the `squareChannels`; undefined until one has been chosen. */
  squareChannel?: number = undefined;
  /** The other arguments of the latest `openMainTab`, which `MainTabController` applies. */
  openArguments: object = {};
  /** The elements that the tabs' first-run guides point at. */
  readonly guideTargets = {
    tabArea: createRef<HTMLElement>(),
    centreButton: createRef<HTMLButtonElement>(),
    publishButton: createRef<HTMLDivElement>(),
  };

  constructor() {
    makeAutoObservable(this, { guideTargets: false, openArguments: observableRef }, { autoBind: true });
  }

  changeTab(tab: number) {
    this.currentTab = tab;
  }

  show(tab: number, openArguments: object) {
    this.currentTab = tab;
    this.openArguments = openArguments;
  }
}

/** Tells the components of a main tab whether it is selected. A function, so that they aren't rendered at each change. */
export const TabContext = createContext((): boolean => true);

/** Goes back to the main tabs and selects `tab`. Opens the tabs if they aren't open. */
export function openMainTab(tab: number, args: object = {}) {
  const shell = nav.popUntil('/main/tab', { atOnce: true });
  if (shell) shell.find(MainTabs).show(tab, args);
  else nav.reset('/main/tab', { ...args, tabIndex: tab });
}
