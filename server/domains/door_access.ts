import type { MakeDomain } from '../domain.ts';

/** Opens doors for whoever may pass. */
export const doorAccess: MakeDomain = () => ({ calls: {} });
