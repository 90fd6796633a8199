import { makeAutoObservable } from 'mobx';
import { finish } from './finish';
import type { Int64 } from './json_value';

/** The row of a list that is being changed: nothing more can be done with it until the list shows what became of it. */
export class PendingChange {
  id?: Int64 = undefined;

  constructor() {
    makeAutoObservable(this);
  }

  /** Says `done` once the change was made. `show` draws anew how things stand, whatever became of it. */
  async run(id: Int64, change: () => Promise<unknown>, done: string, show: (isDone: boolean) => unknown) {
    let isDone = false;
    this.id = id;
    try {
      isDone = await finish(change, done);
    } finally {
      // Whoever waits for the change needn't wait for the list, too.
      this.hold(id, show(isDone));
    }
  }

  /** For changes that are made and told elsewhere. */
  async hold(id: Int64, shown: unknown) {
    this.id = id;
    await Promise.allSettled([shown]);
    if (this.id === id) this.id = undefined;
  }
}
