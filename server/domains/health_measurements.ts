import type { MakeDomain } from '../domain.ts';

/** What devices and photos measured: pulse reports, looks at tongue, face and eyes. */
export const healthMeasurements: MakeDomain = () => ({ calls: {} });
