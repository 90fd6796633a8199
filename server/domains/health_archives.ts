import type { MakeDomain } from '../domain.ts';

/** The health archives of a resident and their family, with metrics and warnings. */
export const healthArchives: MakeDomain = () => ({ calls: {} });
