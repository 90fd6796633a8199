import type { MakeDomain } from '../domain.ts';

/** The local mall: shops, products, coupons and search. */
export const mall: MakeDomain = () => ({ calls: {} });
