import type { MakeDomain } from '../domain.ts';

/** Health devices: the catalogue, who has bound which, stations. */
export const healthDevices: MakeDomain = () => ({ calls: {} });
