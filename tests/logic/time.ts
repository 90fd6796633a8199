import { setClock } from '@/platform/clock';

let now: number;
let timers: { at: number; every?: number; run: () => void }[];

function add(timer: (typeof timers)[number]) {
  timers.push(timer);
  return () => {
    timers = timers.filter((other) => other !== timer);
  };
}

/** The app's time, in the hands of a test. */
export const time = {
  /** From here on it only moves when told to; after the test it runs again. */
  stop(at: number | Date = Date.UTC(2026, 5, 1, 4)) {
    now = Number(at);
    timers = [];
    setClock({
      now: () => now,
      after: (ms, run) => add({ at: now + ms, run }),
      every: (ms, run) => add({ at: now + ms, every: ms, run }),
    });
  },

  /** How long until something is due; `Infinity` when nothing is. */
  untilNext: () => Math.min(...timers.map(({ at }) => at)) - now,

  /** Lets promises run, as between two timers. */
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
};
