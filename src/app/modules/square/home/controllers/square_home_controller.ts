import { makeAutoObservable, reaction, when } from 'mobx';
import { createRef } from 'react';
import type { Controller, Entry } from '@/app/core/navigation/entry';
import { MainTabs, squareChannels, squareTab } from '@/app/core/navigation/main_tabs';
import { nav } from '@/app/core/navigation/navigator';
import { services } from '@/app/core/services';
import { parseInt64 } from '@/app/core/utils/json_value';
import { FeatureGuideController } from '@/app/core/widgets/feature_guide_controller';
import { AppLocationService } from '@/app/data/services/app_location_service';
import { isInForeground, onForegroundChange } from '@/platform/app_lifecycle';
import { squareTracker } from '../../behavior/square_behavior_tracker';

export const channels = ['视频', '发现', '图文'];

/** Which of the square's three channels is open, and whether the square is in view. */
export class SquareHomeController implements Controller {
  /** Incremented when a channel is opened or tapped again, which shows it anew, from its top. */
  version = 0;
  readonly guide: FeatureGuideController;
  readonly guideTargets = {
    place: createRef<HTMLButtonElement>(),
    channels: createRef<HTMLDivElement>(),
    search: createRef<HTMLButtonElement>(),
    honourRoll: createRef<HTMLDivElement>(),
    shortcuts: createRef<HTMLDivElement>(),
    recommended: createRef<HTMLDivElement>(),
  };

  private readonly tabs;
  private isInForeground = isInForeground();
  #stops: (() => void)[] = [];

  constructor(entry: Entry) {
    this.tabs = entry.maybe(MainTabs) ?? new MainTabs();
    const { publishButton, tabArea } = this.tabs.guideTargets;
    const targets = [...Object.values(this.guideTargets), publishButton, tabArea];
    this.guide = new FeatureGuideController('square_home_guide_completed_v1', targets);
    makeAutoObservable(this, { guideTargets: false }, { autoBind: true });
  }

  onInit() {
    this.#stops = [
      onForegroundChange(this.noteForeground),
      when(
        () => this.isInView,
        () => services.maybe(AppLocationService)?.ensureLocation(),
      ),
      // `openMainTab` opens a channel without `onTabChanged`.
      reaction(
        () => this.channel,
        (channel) => squareTracker.selectEmbeddedPage(channel, false),
      ),
    ];
  }

  onClose() {
    for (const stop of this.#stops) stop();
  }

  get channel(): number {
    return this.tabs.squareChannel ?? squareChannels.discovery;
  }

  /** On the screen, with nothing over it but a sheet or a dialog. */
  get isInView(): boolean {
    const isTab = nav.current === '/main/tab' && this.tabs.currentTab === squareTab;
    return this.isInForeground && (isTab || nav.current === '/square/home');
  }

  onTabChanged(channel: number, isTapped = true) {
    squareTracker.selectEmbeddedPage(channel, isTapped);
    this.tabs.squareChannel = channel;
    this.version++;
  }

  /** Opens the channel with this index, given as a number or text. Anything else is ignored. */
  applyInitialIndex(value: unknown) {
    const channel = Number(typeof value === 'string' ? parseInt64(value) : value);
    if (channel in channels) this.onTabChanged(channel, false);
  }

  private noteForeground(isInForeground: boolean) {
    this.isInForeground = isInForeground;
  }
}
