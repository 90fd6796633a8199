import { makeAutoObservable, observable } from 'mobx';
import { createRef } from 'react';
import { handleError } from '@/app/core/handle_error';
import type { Controller, Entry } from '@/app/core/navigation/entry';
import { services } from '@/app/core/services';
import { PetManagerTab } from '@/app/modules/pet_manager/data/pet_manager_tab';
import { idle, wait } from '@/platform/clock';
import { assistantTab, mainTabs, type TabPage } from '../main_tabs';
import { readShellArguments } from '../shell_arguments';

/** The five tabs. Whoever has to know which one is in view observes `currentTab`. */
export class MainTabController implements Controller {
  currentTab = assistantTab;
  /** The pages made so far; "failed" when the code of one could not be fetched. */
  readonly pages = observable.map<number, TabPage['view'] | 'failed'>([], { deep: false });
  /** What the opener asked for; the square reads its first channel here. */
  readonly opening;
  /** The parts of the shell that the tabs' first-run guides point at. */
  readonly guideTargets = {
    tabArea: createRef<HTMLElement>(),
    centreButton: createRef<HTMLButtonElement>(),
    publishButton: createRef<HTMLDivElement>(),
  };

  constructor(private readonly entry: Entry) {
    this.opening = readShellArguments(entry.args);
    makeAutoObservable<this, 'entry'>(
      this,
      { entry: false, pages: false, opening: false, guideTargets: false },
      { autoBind: true },
    );
  }

  async onInit() {
    this.currentTab = this.opening.tab ?? assistantTab;
    await this.openPage(this.currentTab);
    // The others are drawn out of sight once the phone rests, so that the first visit is as quick as any.
    await wait(2000);
    for (const tab of mainTabs.keys()) {
      await idle();
      if (!this.pages.has(tab)) await this.openPage(tab);
    }
  }

  changeTab(tab: number) {
    if (tab === this.currentTab) return;
    this.currentTab = tab;
    if (!this.pages.has(tab) || this.pages.get(tab) === 'failed') this.openPage(tab);
  }

  async openPage(tab: number) {
    try {
      const { default: page } = await (mainTabs[tab] as (typeof mainTabs)[number]).page();
      if (!this.entry.isOpen) return;
      page.binding?.(this.entry);
      if (tab === assistantTab) this.openAssistantTabs();
      this.pages.set(tab, page.view);
    } catch (error) {
      handleError(error);
      this.pages.set(tab, 'failed');
    }
  }

  private openAssistantTabs() {
    const { petTopTab, petChatSubTab } = this.opening;
    const assistant = services.maybe(PetManagerTab);
    if (petTopTab) assistant?.switchTopTab(petTopTab);
    if (petChatSubTab) assistant?.switchChatSubTab(petChatSubTab);
  }
}
