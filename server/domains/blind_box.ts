import type { MakeDomain } from '../domain.ts';

/** The prize draw: its pools as they fill, keys, invitations and wins. */
export const blindBox: MakeDomain = () => ({ calls: {} });
