import { vi } from 'vitest';

/** Waits until the check holds, as long as a busy machine may need for it. */
export const eventually = <T>(check: () => T | Promise<T>) =>
  vi.waitFor(check, { timeout: 10_000, interval: 5 });
