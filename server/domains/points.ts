import type { MakeDomain } from '../domain.ts';

/** Points: how many, and what for. */
export const points: MakeDomain = () => ({ calls: {} });
