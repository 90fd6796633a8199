import type { WakeWord } from './wake_word';

/** Simulates that 小屿's name is heard: call `say`, or `sayWakeWord()` in the browser's console. */
export class ScriptedWakeWord implements WakeWord {
  readonly isSupplied = true;
  #onWake?: () => void;

  async listen(onWake: () => void) {
    this.#onWake = onWake;
  }

  async stop() {
    this.#onWake = undefined;
  }

  /** Returns whether the app was listening. */
  say = (): boolean => {
    const onWake = this.#onWake;
    this.#onWake = undefined;
    onWake?.();
    return onWake !== undefined;
  };
}
