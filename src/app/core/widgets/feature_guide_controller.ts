import { makeAutoObservable } from 'mobx';
import type { RefObject } from 'react';
import { preferences } from '@/platform/preferences';
import { scrollerOf } from './scroller_of';

/** A first-run guide: it shows by itself until the resident has once finished or skipped it. */
export class FeatureGuideController {
  /** -1 while none is shown. */
  currentStep = -1;
  showCompletion = false;
  #isChecked = false;
  #scroller?: Element;

  constructor(
    /** The preference that is set once the resident has seen the guide. */
    readonly prefsKey: string,
    /** The element that each step explains. */
    readonly targets: RefObject<HTMLElement | null>[],
    /** Called when the resident closes the final view, 引导完成. */
    private readonly onClose?: () => void,
  ) {
    makeAutoObservable<this, 'onClose'>(this, { targets: false, onClose: false }, { autoBind: true });
  }

  get stepCount() {
    return this.targets.length;
  }

  get isVisible() {
    return this.currentStep >= 0 || this.showCompletion;
  }

  /** Starts the guide once, unless the resident has seen it. Does nothing while the first target isn't mounted. */
  maybeStart() {
    if (this.#isChecked || this.isVisible || !this.targets[0]?.current) return;
    this.#isChecked = true;
    if (preferences.get(this.prefsKey) !== 'true') this.start();
  }

  start() {
    this.showCompletion = false;
    this.show(0);
  }

  next() {
    if (this.currentStep < this.stepCount - 1) this.show(this.currentStep + 1);
    else this.skip();
  }

  previous() {
    if (this.currentStep > 0) this.show(this.currentStep - 1);
  }

  /** Ends the steps, finished or not, and shows the final view. */
  async skip() {
    this.currentStep = -1;
    this.showCompletion = true;
    // Scrolls the page back to the top while the final view covers it.
    this.#scroller?.scrollTo({ top: 0, behavior: 'instant' });
    await preferences.set(this.prefsKey, 'true');
  }

  closeCompletion() {
    this.showCompletion = false;
    this.onClose?.();
  }

  private show(step: number) {
    this.currentStep = step;
    const target = this.targets[step]?.current;
    // The last step is about the tab bar, which stays where it is.
    if (!target || step === this.stepCount - 1) return;
    const scroller = scrollerOf(target);
    this.#scroller = scroller;
    // The panel stands below early targets and above later ones; `scroll-padding-top` keeps them clear of a pinned bar.
    const pinned = Number.parseFloat(getComputedStyle(scroller).scrollPaddingTop) || 0;
    const place = Math.max(pinned, scroller.clientHeight * (step < this.stepCount / 2 ? 0.08 : 0.62));
    const distance = target.getBoundingClientRect().top - scroller.getBoundingClientRect().top;
    scroller.scrollBy({ top: distance - place, behavior: 'smooth' });
  }
}
