type Cancel = () => void;

/** Every wait and every "now" of the app goes through here, so that tests can drive time. */
export interface Clock {
  /** Milliseconds since 1970. */
  now(): number;
  after(ms: number, run: () => void): Cancel;
  every(ms: number, run: () => void): Cancel;
}

const system: Clock = {
  now: () => Date.now(),
  after(ms, run) {
    const timer = setTimeout(run, ms);
    return () => clearTimeout(timer);
  },
  every(ms, run) {
    const timer = setInterval(run, ms);
    return () => clearInterval(timer);
  },
};

let current = system;

export const clock: Clock = {
  now: () => current.now(),
  after: (ms, run) => current.after(ms, run),
  every: (ms, run) => current.every(ms, run),
};

export const setClock = (other: Clock = system) => {
  current = other;
};

export const wait = (ms: number) => new Promise<void>((resolve) => clock.after(ms, resolve));

/** Completes when the phone has nothing better to do. Safari can't say when that is; a moment's rest has to do there. */
export const idle = () =>
  'requestIdleCallback' in globalThis
    ? new Promise<unknown>((resolve) => requestIdleCallback(resolve))
    : wait(200);

/** Runs once the next picture is on the screen, for what residents don't wait for. Can be called off. */
export function afterPaint(run: () => void): Cancel {
  let cancel: Cancel;
  const frame = requestAnimationFrame(() => {
    cancel = clock.after(0, run);
  });
  cancel = () => cancelAnimationFrame(frame);
  return () => cancel();
}

/** Completes like `work`, but fails with `message` when that takes longer than `ms`. */
export function within<T>(ms: number, work: Promise<T>, message = '请求超时'): Promise<T> {
  return new Promise((resolve, reject) => {
    const cancel = clock.after(ms, () => reject(message));
    work.then(resolve, reject).finally(cancel);
  });
}
