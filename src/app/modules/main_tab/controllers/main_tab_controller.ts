import { makeAutoObservable, observable, reaction } from 'mobx';
import { handleError } from '@/app/core/handle_error';
import type { Controller, Entry } from '@/app/core/navigation/entry';
import { assistantTab, MainTabs } from '@/app/core/navigation/main_tabs';
import { services } from '@/app/core/services';
import { mallTracker } from '@/app/modules/local_mall/local_mall_behavior_tracker';
import { PetManagerTab } from '@/app/modules/pet_manager/data/pet_manager_tab';
import { squareTracker } from '@/app/modules/square/behavior/square_behavior_tracker';
import { idle, wait } from '@/platform/clock';
import { mainTabs, type TabPage } from '../main_tabs';
import { readShellArguments } from '../shell_arguments';

/** Loads the pages of the tabs: the visible one at once, the others while the app is idle. */
export class MainTabController implements Controller {
  /** The pages loaded so far, by tab; 'failed' if the code of one couldn't be loaded. */
  readonly pages = observable.map<number, TabPage['view'] | 'failed'>([], { deep: false });
  private readonly tabs;
  readonly #opening;
  #stops: (() => void)[] = [];

  constructor(private readonly entry: Entry) {
    this.tabs = entry.find(MainTabs);
    this.#opening = readShellArguments(entry.args);
    makeAutoObservable(this, {}, { autoBind: true });
  }

  async onInit() {
    // Not with the tabs of the square and the mall: a resident may open pages before these have loaded.
    squareTracker.start();
    mallTracker.start();
    this.tabs.currentTab = this.#opening.tab ?? assistantTab;
    this.tabs.squareChannel = this.#opening.squareChannel;
    this.#stops = [
      reaction(
        () => this.tabs.currentTab,
        (tab) => (!this.pages.has(tab) || this.pages.get(tab) === 'failed') && this.openPage(tab),
      ),
      reaction(() => this.tabs.openArguments, this.showAsked),
    ];
    await this.openPage(this.tabs.currentTab);
    // The other pages are rendered hidden while the app is idle, so that they open quickly the first time, too.
    await wait(2000);
    for (const tab of mainTabs.keys()) {
      await idle();
      if (!this.pages.has(tab)) await this.openPage(tab);
    }
  }

  onClose() {
    for (const stop of this.#stops) stop();
  }

  private showAsked(asked: object) {
    const { squareChannel = this.tabs.squareChannel } = readShellArguments(asked);
    this.tabs.squareChannel = squareChannel;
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
    const { petTopTab, petChatSubTab } = this.#opening;
    const assistant = services.maybe(PetManagerTab);
    if (petTopTab) assistant?.switchTopTab(petTopTab);
    if (petChatSubTab) assistant?.switchChatSubTab(petChatSubTab);
  }
}
