import { setClock } from '@/platform/clock';
import { eventually } from './eventually.ts';

let now: number;
let timers: { at: number; every?: number; run: () => void }[];

function add(timer: (typeof timers)[number]) {
  timers.push(timer);
  return () => {
    timers = timers.filter((other) => other !== timer);
  };
}

/** Replaces the app's clock: a test decides when time passes. */
export const time = {
  /** Stops the clock at that time, until `advance` moves it. The next test starts with the real clock. */
  stop(at: number | Date = new Date(2026, 5, 1, 12)) {
    now = Number(at);
    timers = [];
    setClock({
      now: () => now,
      after: (ms, run) => add({ at: now + ms, run }),
      every: (ms, run) => add({ at: now + ms, every: ms, run }),
    });
  },

  /** Milliseconds until the next timer is due; `Infinity` without timers. */
  untilNext: () => Math.min(...timers.map(({ at }) => at)) - now,

  /** Lets pending promises run without moving the clock. */
  settle: () => new Promise((resolve) => setImmediate(resolve)),

  async advance(ms: number) {
    const end = now + ms;
    await time.settle();
    for (;;) {
      const next = timers.filter((timer) => timer.at <= end).sort((a, b) => a.at - b.at)[0];
      if (!next) break;
      now = next.at;
      if (next.every) next.at += next.every;
      else timers = timers.filter((timer) => timer !== next);
      next.run();
      await time.settle();
    }
    now = end;
  },

  /** Moves the clock in small steps until the check passes. Between two steps, the server can answer. */
  advanceUntil: (check: () => void, step = 100) =>
    eventually(async () => {
      try {
        check();
      } catch (failure) {
        await time.advance(step);
        throw failure;
      }
    }),
};
