import type { Json } from '@/app/core/utils/json_value';
import { countRule, type Model, model, textRule } from '@/app/core/utils/readers';

const text = textRule();
/** In seconds: the length assumed when it is unreadable, and the upper limit. */
const [usual, longest] = [15, 86_400];

/** "42", "3:05" or "1:02:03" in seconds. */
export function secondsOf(duration: string): number {
  const parts = duration
    .trim()
    .split(':')
    .map((part) => (part ? Number(part) : Number.NaN));
  const seconds = parts.reduce((sum, part) => sum * 60 + part, 0);
  const isReadable = Number.isFinite(seconds) && parts.length <= 3;
  return isReadable ? Math.min(longest, Math.max(1, Math.round(seconds))) : usual;
}

/** Background music for videos. */
export const MusicModel = model({
  id: text('id'),
  name: text('name'),
  author: text('author'),
  image: text('image'),
  link: text('link'),
  seconds: (json: Json) => secondsOf(text('duration')(json)),
  isFavorite: (json: Json) => countRule()('favorite')(json) === 1,
});
export type MusicModel = Model<typeof MusicModel>;
