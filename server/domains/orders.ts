import type { MakeDomain } from '../domain.ts';

/** The order centre of the mall: lists, details, codes, comments and refunds. */
export const orders: MakeDomain = () => ({ calls: {} });
