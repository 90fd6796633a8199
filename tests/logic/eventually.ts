import { vi } from 'vitest';

/** Repeats the check until it passes, for up to ten seconds, as the machine may be busy. */
export const eventually = <T>(check: () => T | Promise<T>) =>
  vi.waitFor(check, { timeout: 10_000, interval: 5 });
