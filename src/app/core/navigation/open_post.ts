import type { Int64 } from '@/app/core/utils/json_value';
import { nav } from './navigator';

/** A post of the square on its own page: of type 2 a video, else pictures with a text. */
export const openPost = ({ type, id }: { type: number; id: Int64 | string }) =>
  nav.push(type === 2 ? '/square/video/info' : '/imgt/detail', id);
