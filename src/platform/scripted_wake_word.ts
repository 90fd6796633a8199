import type { WakeWord } from './wake_word';

/** Hears the name when somebody calls `sayWakeWord()`, as in the browser's console. */
export class ScriptedWakeWord implements WakeWord {
  readonly isSupplied = true;
  #onWake?: () => void;

  async listen(onWake: () => void) {
    this.#onWake = onWake;
  }

  async stop() {
    this.#onWake = undefined;
  }

  /** Answers whether anybody listened. */
  say = (): boolean => {
    const onWake = this.#onWake;
    this.#onWake = undefined;
    onWake?.();
    return onWake !== undefined;
  };
}
