import type { Int64 } from '@/app/core/utils/json_value';
import { nav } from './navigator';

/** Opens a post of the square: type 2 is a video, every other type pictures with a text. */
export const openPost = ({ type, id }: { type: number; id: Int64 | string }) =>
  nav.push(type === 2 ? '/square/video/info' : '/imgt/detail', id);
