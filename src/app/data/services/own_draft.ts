import { reaction } from 'mobx';
import type { StackItem } from '@/app/core/navigation/stack_item';
import { encodeJson, isMap, type Json } from '@/app/core/utils/json_value';
import { readJson } from '@/app/core/utils/readers';
import { watchResident } from '@/app/core/utils/same_resident';
import { ownPreferences } from './own_preferences';

/**
 * What a resident is writing, kept on the phone as they write: phones close apps as they like, and a sign-in ends when it
 * has to. Only its author finds it again.
 */
export class OwnDraft {
  readonly #kept = ownPreferences.hold();
  readonly #hasLeft = watchResident();
  #stop = () => {};

  /** Whoever leaves `page` has been asked, and gives up what they have written there. */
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

  /** Keeps what `written` answers, whenever that changes; `undefined` for nothing. */
  follow(written: () => Json | undefined) {
    this.#stop = reaction(
      () => {
        const all = written();
        return all && encodeJson(all);
      },
      (text) => {
        // A sign-out empties pages.
        if (this.#hasLeft()) return;
        if (text) this.#kept.set(this.name, text);
        else this.#kept.remove(this.name);
      },
    );
  }

  /** A single text, in whose field its author goes on where they were. */
  keep(field: { text: string }) {
    const { text: before } = field;
    field.text = String(this.read()?.text ?? before);
    this.follow(() => (field.text === before ? undefined : { text: field.text }));
  }

  /** What is written from now on isn't kept. */
  stop() {
    this.#stop();
  }

  /** It has been sent, or its author doesn't want it any more. Somebody who was signed out does. */
  forget() {
    this.#stop();
    if (!this.#hasLeft()) this.#kept.remove(this.name);
  }
}
