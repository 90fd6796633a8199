import type { MakeDomain } from '../domain.ts';

/** Charity: organisations, their activities and sign-ins, social assistance and donations. */
export const communityLife: MakeDomain = () => ({ calls: {} });
