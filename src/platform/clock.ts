type Cancel = () => void;

/** All of the app's timers and the current time come from here, so that tests can control them. */
export interface Clock {
  /** Milliseconds since 1970. */
  now(): number;
  after(ms: number, run: () => void): Cancel;
  every(ms: number, run: () => void): Cancel;
}

/** The timers that wait, with the `performance.now()` at which each is due. */
const timers = new Map<() => void, number>();

function startTimer(ms: number, run: () => void): Cancel {
  const finish = () => {
    cancel();
    run();
  };
  const id = setTimeout(finish, ms);
  timers.set(finish, performance.now() + ms);
  const cancel = () => {
    clearTimeout(id);
    timers.delete(finish);
  };
  return cancel;
}

/** Runs the timers that are due. Phones call this in the background, where a page's own timers soon stand still. */
export function runLateTimers() {
  const late = [...timers].filter(([, dueAt]) => dueAt <= performance.now());
  for (const [finish] of late.sort(([, a], [, b]) => a - b)) if (timers.has(finish)) finish();
}

const system: Clock = {
  now: () => Date.now(),
  after: startTimer,
  every(ms, run) {
    const again = () => {
      cancel = startTimer(ms, again);
      run();
    };
    let cancel = startTimer(ms, again);
    return () => cancel();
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

/** When the resident last touched or scrolled the page, as `performance.now()`. */
let touchedAt = Number.NEGATIVE_INFINITY;
for (const type of ['pointerdown', 'touchmove', 'wheel', 'scroll'])
  globalThis.addEventListener?.(type, () => (touchedAt = performance.now()), {
    capture: true,
    passive: true,
  });

/** Safari has no `requestIdleCallback`, so there this waits 200 ms instead. */
const browserIsIdle = () =>
  'requestIdleCallback' in globalThis ? new Promise((resolve) => requestIdleCallback(resolve)) : wait(200);

/**
 * Resolves when the browser is idle and nobody has touched or scrolled the page for a second: work between two frames
 * of a scrolling list would delay the next one.
 */
export async function idle() {
  await browserIsIdle();
  while (performance.now() - touchedAt <= 1000) {
    await wait(touchedAt + 1000 - performance.now());
    await browserIsIdle();
  }
}

/** Returns a function that calls `run` when the phone is next `idle`: once, however often it is called until then. */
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

/** Calls `run` after the next frame, for work that must not delay it. Returns a function that cancels this. */
export function afterPaint(run: () => void): Cancel {
  let cancel: Cancel;
  const frame = requestAnimationFrame(() => {
    cancel = clock.after(0, run);
  });
  cancel = () => cancelAnimationFrame(frame);
  return () => cancel();
}

/** Settles like `work`, but rejects with `message` if that takes longer than `ms`. */
export function withTimeout<T>(ms: number, work: Promise<T>, message = '请求超时'): Promise<T> {
  return new Promise((resolve, reject) => {
    const cancel = clock.after(ms, () => reject(message));
    work.then(resolve, reject).finally(cancel);
  });
}
