import type { MakeDomain } from '../domain.ts';

/** Music under residents' films. */
export const music: MakeDomain = () => ({ calls: {} });
