import type { MakeDomain } from '../domain.ts';

/** Services at home: providers, their people, bookings and refunds. */
export const homeServices: MakeDomain = () => ({ calls: {} });
