import type { Json } from '../../src/app/core/utils/json_value.ts';
import { type MakeDomain, open, refuse } from '../domain.ts';
import { estateOffset } from '../shared/estate.ts';

const isPoint = ({ latitude, longitude }: Json) =>
  typeof latitude === 'number' && typeof longitude === 'number' && (latitude !== 0 || longitude !== 0);

/** Where residents' phones are: for the warnings of health devices, and for recommendations nearby. */
export const location: MakeDomain = (world) => {
  const lastSeen = world.part('lastSeen', () => new Map<unknown, Json>());
  return {
    calls: {
      'POST community/ymPush/location/report': ({ body, resident }) => {
        const isTime = /^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/.test(String(body.locTime));
        if (!isPoint(body) || !body.deviceId || !isTime) refuse('位置参数不正确');
        lastSeen.set(resident.id, body);
      },
      // Sent at every start of the app, signed in or not.
      'POST mcp/api/localized/recommendation': open(({ body }) => {
        if (!isPoint(body) || !body.device_id || !body.trace_id || !body.city_code) refuse('位置参数不正确');
        // Moves the estate to the resident's town before the app asks for any of its places.
        estateOffset(world, body);
        return null;
      }),
    },
  };
};
