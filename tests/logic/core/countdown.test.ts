import { expect, test, vi } from 'vitest';
import { Countdown, clockText } from '@/app/core/utils/countdown.ts';
import { setClock } from '@/platform/clock.ts';
import { time } from '../time.ts';

test('a countdown is right again after the phone has slept, and ends once', async () => {
  time.stop();
  const countdown = new Countdown();
  const onEnd = vi.fn();
  countdown.start(60, onEnd);
  await time.advance(1500);
  expect(countdown.left).toBe(59);

  // Asleep, timers stand still while the time goes on.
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

test('a stopped countdown ends nothing', async () => {
  time.stop();
  const onEnd = vi.fn();
  const countdown = new Countdown();
  countdown.start(2, onEnd);
  countdown.stop();
  await time.advance(5000);
  expect([countdown.left, onEnd.mock.calls.length]).toEqual([0, 0]);
  expect(clockText(3725)).toBe('01:02:05');
});
