import type { Json } from '../../src/app/core/utils/json_value.ts';
import type { World } from '../world.ts';

type Find = (query: Json) => Json[];

/**
 * The searches of the charity, by the app's `type`: '1' organisations, '2' activities, '3' fundraising, '4' requests
 * for help. Each domain adds its own.
 */
export const charitySearch = (world: World): Map<string, Find> =>
  world.part('charitySearch', () => new Map());
