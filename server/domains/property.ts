import type { MakeDomain } from '../domain.ts';

/** The property manager: notices, activities of the estate, bills, repairs and complaints. */
export const property: MakeDomain = () => ({ calls: {} });
