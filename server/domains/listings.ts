import type { MakeDomain } from '../domain.ts';

/** Odd jobs, houses and second-hand goods that residents offer. */
export const listings: MakeDomain = () => ({ calls: {} });
