import type { MakeDomain } from '../domain.ts';

/** Texts that the server writes: better wording for posts, five-movements reports. */
export const textServices: MakeDomain = () => ({ calls: {} });
