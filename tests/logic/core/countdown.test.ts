import { expect, test, vi } from 'vitest';
import { Countdown, clockText } from '@/app/core/utils/countdown.ts';
import { setClock } from '@/platform/clock.ts';
import { time } from '../time.ts';

test('a countdown shows the right time after the phone has slept, and calls onEnd once', async () => {
  time.stop();
  const countdown = new Countdown();
  const onEnd = vi.fn();
  countdown.start(60, onEnd);
  await time.advance(1500);
  expect(countdown.left).toBe(59);

  // While the phone sleeps, timers stop but the clock runs on.
  let wake = () => {};
  let now = 0;
  const after = (_: number, run: () => void) => {
    wake = run;
    return () => {};
  };
  setClock({ now: () => now, after, every: after });
  countdown.start(60, onEnd);
  now = 42_300;
  wake();
  expect(countdown.left).toBe(18);
  now = 90_000;
  wake();
  expect([countdown.left, onEnd.mock.calls.length]).toEqual([0, 1]);
});

test('a stopped countdown never calls onEnd', async () => {
  time.stop();
  const onEnd = vi.fn();
  const countdown = new Countdown();
  countdown.start(2, onEnd);
  countdown.stop();
  await time.advance(5000);
  expect([countdown.left, onEnd.mock.calls.length]).toEqual([0, 0]);
  expect(clockText(3725)).toBe('01:02:05');
});
