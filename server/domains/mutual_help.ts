import type { MakeDomain } from '../domain.ts';

/** Neighbours who ask for help and neighbours who give it. */
export const mutualHelp: MakeDomain = () => ({ calls: {} });
