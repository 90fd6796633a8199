import { onForegroundChange } from './app_lifecycle';

/** How many features need it at the moment, such as a call during a measurement. */
let needs = 0;
let lock: Promise<WakeLockSentinel | undefined> = Promise.resolve(undefined);

function renew() {
  lock = lock
    .then(async (held) => {
      if (needs > 0 && held?.released === false) return held;
      await held?.release();
      return needs > 0 ? navigator.wakeLock.request('screen') : undefined;
    })
    .catch(() => undefined);
}

/**
 * Keeps the screen on until the same feature calls this with false. Otherwise the phone locks itself: iPhones then stop
 * the app, and Android silences its microphone. Has no effect on older phones.
 */
export function keepAwake(isOn: boolean) {
  needs += isOn ? 1 : -1;
  renew();
}

/** Keeps the screen on until `work` has ended or failed. */
export function keepAwakeDuring<T>(work: Promise<T>): Promise<T> {
  keepAwake(true);
  return work.finally(() => keepAwake(false));
}

// Phones release the lock whenever the resident leaves the app, even for a moment.
onForegroundChange((isInForeground) => isInForeground && needs > 0 && renew());

// iPhones refuse the lock until it has been requested at a touch. After that, they grant it at any time.
const requestAtTouch = async () => {
  keepAwake(true);
  await lock;
  keepAwake(false);
};
globalThis.document?.addEventListener('click', requestAtTouch, { capture: true, once: true });
