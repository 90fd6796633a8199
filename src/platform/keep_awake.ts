import { onForegroundChange } from './app_lifecycle';

let isWanted = false;
let lock: Promise<WakeLockSentinel | undefined> = Promise.resolve(undefined);

function renew() {
  lock = lock
    .then(async (held) => {
      await held?.release();
      return isWanted ? navigator.wakeLock.request('screen') : undefined;
    })
    .catch(() => undefined);
}

/** Keeps the screen on, or lets it rest again: an iPhone that locks itself stops the app. Older phones can't. */
export function keepAwake(isOn: boolean) {
  isWanted = isOn;
  renew();
}

// Phones forget it when the app is left, if only for a moment.
onForegroundChange((isInForeground) => isInForeground && isWanted && renew());
