import { makeObservable, observable } from 'mobx';

let lastId = 0;

/** What pages, dialogs and sheets on the navigation stack have in common. */
export abstract class StackItem {
  readonly id = ++lastId;
  /**
   * `settled`: its opening motion has ended, so what lies under a page need not be drawn any more.
   * `replaced`: closed, but stays in view until the page that took its place has come in.
   */
  phase: 'entering' | 'settled' | 'leaving' | 'replaced' = 'entering';
  /** Asked before a back gesture closes this item; answers whether it may close. */
  onBack?: () => boolean | Promise<boolean>;

  readonly result: Promise<unknown>;
  settle!: (result?: unknown) => void;

  constructor() {
    this.result = new Promise((resolve) => {
      this.settle = resolve;
    });
    makeObservable(this, { phase: observable });
  }

  get isOpen() {
    return this.phase === 'entering' || this.phase === 'settled';
  }
}
