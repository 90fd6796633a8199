import type { Json } from '../../src/app/core/utils/json_value.ts';
import type { World } from '../world.ts';

type Find = (query: Json) => Json[];

/** What the charity's one search finds, by its numbers for the kinds; each area answers for its own. */
export const charitySearch = (world: World): Map<string, Find> =>
  world.part('charitySearch', () => new Map());
