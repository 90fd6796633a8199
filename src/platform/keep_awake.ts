let lock: Promise<WakeLockSentinel | undefined> = Promise.resolve(undefined);

/** Keeps the screen on, or lets it rest again: an iPhone that locks itself stops the app. Older phones can't. */
export function keepAwake(isOn: boolean) {
  lock = lock
    .then(async (held) => {
      await held?.release();
      return isOn ? navigator.wakeLock.request('screen') : undefined;
    })
    .catch(() => undefined);
}
