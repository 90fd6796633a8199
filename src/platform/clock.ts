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

/** When a finger last moved something. */
let touchedAt = Number.NEGATIVE_INFINITY;
for (const type of ['pointerdown', 'touchmove', 'wheel', 'scroll'])
  globalThis.addEventListener?.(type, () => (touchedAt = performance.now()), {
    capture: true,
    passive: true,
  });

/**
 * Completes when the phone has nothing better to do and no finger is at work: what runs between two frames of a scrolling
 * list delays the next one. Safari can't say when it is idle; a moment's rest has to do there.
 */
export async function idle() {
  const hasRest = 'requestIdleCallback' in globalThis;
  for (let left = 0; left >= 0; left = touchedAt + 1000 - performance.now()) {
    if (left > 0) await wait(left);
    await (hasRest ? new Promise((resolve) => requestIdleCallback(resolve)) : wait(200));
  }
}

/** Puts something off until the phone is idle; it then runs once, however often it was asked for meanwhile. */
export function whenIdle(run: () => void): () => void {
  let isWaiting = false;
  return async () => {
    if (isWaiting) return;
    isWaiting = true;
    await idle();
    isWaiting = false;
    run();
  };
}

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
