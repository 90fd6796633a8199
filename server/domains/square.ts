import type { MakeDomain } from '../domain.ts';

/** The feed: posts, comments, likes, favourites, search and rankings. */
export const square: MakeDomain = () => ({ calls: {} });
