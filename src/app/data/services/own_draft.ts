import { reaction } from 'mobx';
import type { StackItem } from '@/app/core/navigation/stack_item';
import { encodeJson, isMap, type Json } from '@/app/core/utils/json_value';
import { readJson } from '@/app/core/utils/readers';
import { watchResident } from '@/app/core/utils/same_resident';
import { ownPreferences } from './own_preferences';

/**
 * A draft that is stored on the phone while the resident writes, in case the phone ends the app or the sign-in expires.
 * Only the resident who wrote it can read it.
 */
export class OwnDraft {
  readonly #kept = ownPreferences.hold();
  readonly #hasLeft = watchResident();
  #stop = () => {};

  /** Closing `page` deletes the draft: the resident was asked before they left. */
  constructor(
    private readonly name: string,
    page?: StackItem,
  ) {
    page?.result.finally(() => this.forget());
  }

  read(): Json | undefined {
    const kept = readJson(this.#kept.get(this.name) ?? '');
    return isMap(kept) ? kept : undefined;
  }

  /** Stores what `written` returns, whenever it changes; `undefined` removes the draft. */
  follow(written: () => Json | undefined, { fireImmediately = false } = {}) {
    this.#stop = reaction(
      () => {
        const all = written();
        return all && encodeJson(all);
      },
      (text) => {
        // A sign-out clears the forms. That must not remove the draft.
        if (this.#hasLeft()) return;
        if (text) this.#kept.set(this.name, text);
        else this.#kept.remove(this.name);
      },
      { fireImmediately },
    );
  }

  /** For a draft of a single text: restores it into `field` and stores its changes. */
  keep(field: { text: string }) {
    const { text: before } = field;
    field.text = String(this.read()?.text ?? before);
    this.follow(() => (field.text === before ? undefined : { text: field.text }));
  }

  /** Stops storing changes. The stored draft stays. */
  stop() {
    this.#stop();
  }

  /** Deletes the draft after it was sent or discarded. It is kept if the resident was signed out meanwhile. */
  forget() {
    this.#stop();
    if (!this.#hasLeft()) this.#kept.remove(this.name);
  }
}
