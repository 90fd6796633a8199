import { makeObservable, observable } from 'mobx';

let lastId = 0;

/** What pages, dialogs and sheets on the navigation stack have in common. */
export abstract class StackItem {
  readonly id = ++lastId;
  /**
   * `settled`: the opening animation has ended. Everything under a settled page is hidden.
   * `replaced`: closed, but visible until the page that replaces it has come in.
   */
  phase: 'entering' | 'settled' | 'leaving' | 'replaced' = 'entering';
  /** Called before going back closes this item; returns whether it may close. */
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
