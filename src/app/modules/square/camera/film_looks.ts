import { type ColourMatrix, japanese, unchanged, vintage } from '@/app/core/utils/colours';
import japanesePicture from '@/assets/images/japanese.webp';
import vintagePicture from '@/assets/images/vintage.webp';

export const templates = [
  { name: '原片', image: undefined, matrix: unchanged, filter: '' },
  {
    name: '日系',
    image: japanesePicture,
    matrix: japanese,
    filter: "eq=brightness=0.04:contrast=1.08:saturation=1.12:gamma=1.03,curves=blue='0/0 0.55/0.62 1/1'",
  },
  {
    name: '复古',
    image: vintagePicture,
    matrix: vintage,
    filter:
      "curves=r='0/0.05 0.5/0.58 1/0.95':g='0/0.03 0.5/0.5 1/0.9':b='0/0 0.5/0.38 1/0.72',eq=contrast=1.05:saturation=0.78",
  },
];

/** `matrix` colours the live picture, `filter` the finished film. `v` is the strength, from 0 to 1. */
export const beauties: {
  name: string;
  matrix: (v: number) => ColourMatrix;
  filter: (v: number) => string;
}[] = [
  { name: '无', matrix: () => unchanged, filter: () => '' },
  {
    name: '磨皮',
    matrix: (v) => [
      [1 + 0.035 * v, 0.01 * v, 0, 5 * v],
      [0.005 * v, 1 + 0.035 * v, 0, 5 * v],
      [0, 0.005 * v, 1 + 0.025 * v, 3.5 * v],
    ],
    filter: (v) =>
      `smartblur=${(0.25 + 0.75 * v).toFixed(2)}:-0.18:0.42,eq=brightness=${(0.018 * v).toFixed(3)}:saturation=${(1 + 0.035 * v).toFixed(3)}`,
  },
  {
    name: '美白',
    matrix: (v) => [
      [1 + 0.08 * v, 0.01 * v, 0.01 * v, 12 * v],
      [0.006 * v, 1 + 0.09 * v, 0.008 * v, 12 * v],
      [0.004 * v, 0.01 * v, 1 + 0.12 * v, 12 * v],
    ],
    filter: (v) =>
      `eq=brightness=${(0.04 * v).toFixed(3)}:contrast=${(1 + 0.025 * v).toFixed(3)}:saturation=${(1 + 0.035 * v).toFixed(3)},curves=blue='0/0 ${(0.5 + 0.08 * v).toFixed(2)}/0.58 1/1'`,
  },
  {
    name: '锐化',
    matrix: (v) => [
      [1 + 0.1 * v, 0, 0, 0],
      [0, 1 + 0.1 * v, 0, 0],
      [0, 0, 1 + 0.1 * v, 0],
    ],
    filter: (v) => `unsharp=5:5:${(0.45 + 1.05 * v).toFixed(2)}:3:3:0.0`,
  },
];

export interface Look {
  /** Indexes into `templates` and `beauties`. */
  template: number;
  beauty: number;
  strength: number;
}

/** The look as an FFmpeg filter; empty if it changes nothing. */
export const filmFilter = ({ template, beauty, strength }: Look): string =>
  [templates[template]?.filter, strength > 0 && beauties[beauty]?.filter(strength)].filter(Boolean).join();

/** The look as colour matrices for the live picture, to be applied in this order. */
export const liveMatrices = ({ template, beauty, strength }: Look): string[] =>
  [beauties[beauty]?.matrix(strength), templates[template]?.matrix].map((matrix = unchanged) =>
    [...matrix.map(([r, g, b, added = 0]) => [r, g, b, 0, added / 255]), [0, 0, 0, 1, 0]].flat().join(' '),
  );

/** The blur of the live picture, as a preview of 磨皮. */
export const liveBlur = ({ beauty, strength }: Look): number => (beauty === 1 ? 0.55 * strength : 0);
