import { length } from '@/app/core/widgets/length';

/** The font size, at most `size`, at which a figure fits into `width` after `before` characters of other text. */
export const fitting = (figure: number | string, size: number, width: number, before = 0) =>
  length(Math.min(size, width / (before + 0.6 * String(figure).length)), 'sp');
