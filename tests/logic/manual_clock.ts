/*
 * Replaces the platform clock with one whose time and timers move only through `advance`. Timers
 * registered through the platform land in a local list, and `advance` runs those that are due in
 * order of time, letting promises settle after each.
 */
import { setClock } from '@/platform/clock';

/** A clock that only moves when told to. */
export function manualClock(start = Date.UTC(2026, 5, 1, 4)) {
  let now = start;
  let timers: { at: number; every?: number; run: () => void }[] = [];
  const add = (timer: (typeof timers)[number]) => {
    timers.push(timer);
    return () => {
      timers = timers.filter((other) => other !== timer);
    };
  };
  setClock({
    now: () => now,
    after: (ms, run) => add({ at: now + ms, run }),
    every: (ms, run) => add({ at: now + ms, every: ms, run }),
  });
  /** Lets promises run between two timers, as real time would. */
  const settle = () => new Promise((resolve) => setImmediate(resolve));
  return {
    settle,
    async advance(ms: number) {
      const end = now + ms;
      await settle();
      for (;;) {
        const next = timers.filter((timer) => timer.at <= end).sort((a, b) => a.at - b.at)[0];
        if (!next) break;
        // The timer sees its own due time, so a timer it starts is measured from there and still
        // runs in this call if due by `end`.
        now = next.at;
        // Rescheduled or removed before it runs, so a callback that cancels itself has the last
        // word.
        if (next.every) next.at += next.every;
        else timers = timers.filter((timer) => timer !== next);
        next.run();
        await settle();
      }
      now = end;
    },
  };
}
