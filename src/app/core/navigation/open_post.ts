import type { Int64 } from '@/app/core/utils/json_value';
import { postTypes } from '@/app/data/models/post_types';
import { nav } from './navigator';

/** Opens a post of the square. */
export const openPost = ({ type, id }: { type: number; id: Int64 | string }) =>
  nav.push(type === postTypes.film ? '/square/video/info' : '/imgt/detail', id);
