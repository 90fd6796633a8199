import type { MakeDomain } from '../domain.ts';

/** Orders between residents: second-hand goods and odd jobs, as buyers and sellers see them. */
export const listingOrders: MakeDomain = () => ({ calls: {} });
