/** The screen that the publish button moves on, in pixels. */
export interface Field {
  width: number;
  height: number;
  /** Height of the status bar. */
  top: number;
  /** Height of the tab area, on which the button rests at first. */
  tabArea: number;
  /** One design unit. */
  w: number;
}

export interface Place {
  left: number;
  top: number;
}

const size = 50;
const edgeMargin = 1;
/** The part of the tab area above its bar; the button may come down into it, but never covers a tab. */
const aboveBar = 44;

const clamp = (value: number, low: number, high: number) => Math.min(Math.max(value, low), high);

export function keepInside({ left, top }: Place, field: Field): Place {
  const { width, height, tabArea, w } = field;
  const lowest = Math.max(field.top, height - tabArea + (aboveBar - size) * w);
  return {
    left: clamp(left, 0, Math.max(0, width - size * w)),
    top: clamp(top, field.top, lowest),
  };
}

/** At the right edge, on top of the tab area. */
export const firstPlace = (field: Field): Place =>
  keepInside(
    {
      left: field.width - (edgeMargin + size) * field.w,
      top: field.height - field.tabArea - size * field.w,
    },
    field,
  );

/** Where a dropped button moves: to the nearer side, at the same height. From the exact middle it goes right. */
export function snapToSide({ left, top }: Place, { width, w }: Field): Place {
  const isRight = width / 2 <= left + (size * w) / 2;
  return { left: Math.max(0, isRight ? width - (size + edgeMargin) * w : edgeMargin * w), top };
}
