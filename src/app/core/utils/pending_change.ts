import { makeAutoObservable } from 'mobx';
import { finish } from './finish';
import type { Int64 } from './json_value';

/** The row of a list that is being changed. Its buttons are disabled until the list shows the result. */
export class PendingChange {
  id?: Int64 = undefined;

  constructor() {
    makeAutoObservable(this);
  }

  /** Makes the change and shows `done`. Then calls `show`, even after a failure, to load the list again. */
  async run(id: Int64, change: () => Promise<unknown>, done: string, show: (isDone: boolean) => unknown) {
    let isDone = false;
    this.id = id;
    try {
      isDone = await finish(change, done);
    } finally {
      // Not awaited: the caller waits for the change only, not for the list.
      this.hold(id, show(isDone));
    }
  }

  /** Disables the row until `shown` has settled, for changes that are made elsewhere. */
  async hold(id: Int64, shown: unknown) {
    this.id = id;
    await Promise.allSettled([shown]);
    if (this.id === id) this.id = undefined;
  }
}
