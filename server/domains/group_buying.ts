import type { MakeDomain } from '../domain.ts';

/** What the estate buys together: leaders, pickup points, flash sales and their orders. */
export const groupBuying: MakeDomain = () => ({ calls: {} });
