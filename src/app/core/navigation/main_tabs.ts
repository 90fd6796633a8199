import { makeAutoObservable, observableRef } from 'mobx';
import { createRef } from 'react';
import { nav } from './navigator';

export const mallTab = 1;
export const assistantTab = 2;
export const squareTab = 3;

/**
 * Which of the five tabs is in view, for whoever has to know or change it: 0 health, 1 local mall, 2 assistant, 3 square,
 * 4 mine. Found from any page that lies over the tabs; the tabs themselves are `modules/main_tab`.
 */
export class MainTabs {
  currentTab = assistantTab;
  /** The square's: 0 videos, 1 discovery, 2 image-text posts. Undefined until somebody asks for one. */
  squareChannel?: number = undefined;
  /** What whoever led back here wants to see besides the tab; the shell follows it. */
  asked: object = {};
  /** The parts of the shell that the tabs' first-run guides point at. */
  readonly guideTargets = {
    tabArea: createRef<HTMLElement>(),
    centreButton: createRef<HTMLButtonElement>(),
    publishButton: createRef<HTMLDivElement>(),
  };

  constructor() {
    makeAutoObservable(this, { guideTargets: false, asked: observableRef }, { autoBind: true });
  }

  changeTab(tab: number) {
    this.currentTab = tab;
  }

  show(tab: number, asked: object) {
    this.currentTab = tab;
    this.asked = asked;
  }
}

/** Goes back to the tabs and shows this one, or opens them anew with it where they aren't open. */
export function openMainTab(tab: number, args: object = {}) {
  const shell = nav.popUntil('/main/tab');
  if (shell) shell.find(MainTabs).show(tab, args);
  else nav.reset('/main/tab', { ...args, tabIndex: tab });
}
