import type { MakeDomain } from '../domain.ts';
import { memberFor } from '../shared/families.ts';

/** Health devices: the catalogue, who has bound which, stations. */
export const healthDevices: MakeDomain = (world) => ({
  calls: {
    'GET health/iot/app/fence/check-device': ({ resident, query }) => {
      memberFor(world, resident, query.relativeId);
      // Nobody can bind a watch yet.
      return { devices: [] };
    },
  },
});
