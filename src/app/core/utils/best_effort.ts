import { withTimeout } from '@/platform/clock';
import { Outdated, SignedOut } from './failure';

/**
 * For a request whose answer helps with a change but isn't needed for it. Resolves to undefined when it fails or takes
 * longer than five seconds. Only rejects when the change makes no sense any more (`SignedOut`, `Outdated`).
 */
export const bestEffort = <T>(question: Promise<T>): Promise<T | undefined> =>
  withTimeout(5000, question).catch((error) => {
    if (error instanceof SignedOut || error instanceof Outdated) throw error;
    return undefined;
  });
