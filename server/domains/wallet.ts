import type { MakeDomain } from '../domain.ts';

/** Payments and the wallet: balance, records, recharge, withdrawal and bound accounts. */
export const wallet: MakeDomain = () => ({ calls: {} });
