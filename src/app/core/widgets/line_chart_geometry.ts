/** In units of the 375 wide design: the margins at the left and right of the lines, and their highest and lowest y. */
export const plot = { left: 38, right: 18, top: 18, bottom: 242, height: 266 };

/** How many points fit the width. A chart with more of them scrolls. */
const inView = 3;

/** 1, 2 or 5 times a power of ten, at least `step`. */
function niceStep(step: number): number {
  if (!(step > 0)) return 1;
  const power = 10 ** Math.floor(Math.log10(step));
  // `toPrecision` removes rounding errors, which lead to the next larger step or to figures like 0.30000000000000004.
  const part = Number((step / power).toPrecision(12));
  const nice = [1, 2, 5].find((one) => part <= one) ?? 10;
  return Number((nice * power).toPrecision(12));
}

/** A scale of five steps between round numbers, with some space above and below the values. */
export function axisOf(values: number[]): { low: number; high: number; step: number } {
  if (values.length === 0) return { low: 0, high: 100, step: 20 };
  const [min, max] = [Math.min(...values), Math.max(...values)];
  const air = min === max ? 5 : Math.max((max - min) * 0.12, 1);
  const step = niceStep((max - min + 2 * air) / 5);
  const steps = (count: number) => Number((count * step).toPrecision(12));
  const low = Math.floor((min - air) / step);
  if (max <= steps(low + 5)) return { low: steps(low), high: steps(low + 5), step };
  const high = Math.ceil((max + air) / step);
  return { low: steps(high - 5), high: steps(high), step };
}

/** The width of the scrolling content; `room` is its visible width. */
export const widthFor = (points: number, room: number) => {
  const { left, right } = plot;
  return points <= inView ? room : Math.max(room, left + ((room - left - right) * points) / inView + right);
};

/** The middle for a single point, else the right end of its share of the width. */
export const xOf = (point: number, points: number, width: number) => {
  const room = width - plot.left - plot.right;
  return plot.left + (points === 1 ? room / 2 : (room * (point + 1)) / points);
};

export const yOf = (value: number, { low, high }: { low: number; high: number }) =>
  plot.bottom - ((plot.bottom - plot.top) * (value - low)) / (high - low);

/** The SVG path of a smooth curve through all points, horizontal at each. */
export const curveThrough = (spots: { x: number; y: number }[]): string =>
  spots
    .map(({ x, y }, i) => {
      const before = spots[i - 1];
      if (!before) return `M${x} ${y}`;
      const middle = (before.x + x) / 2;
      return `C${middle} ${before.y} ${middle} ${y} ${x} ${y}`;
    })
    .join('');
