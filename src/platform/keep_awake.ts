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

/** Keeps the screen on, because an iPhone that locks itself stops the app. Has no effect on older phones. */
export function keepAwake(isOn: boolean) {
  isWanted = isOn;
  renew();
}

// Phones release the lock whenever the resident leaves the app, even for a moment.
onForegroundChange((isInForeground) => isInForeground && isWanted && renew());
