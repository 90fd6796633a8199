/** One channel of the new colour: factors for the old red, green and blue, and a value to add (channels are 0–255). */
type Part = readonly [red: number, green: number, blue: number, added: number];
/** Makes the new red, green and blue from the old ones. */
export type ColourMatrix = readonly [Part, Part, Part];

export const unchanged: ColourMatrix = [
  [1, 0, 0, 0],
  [0, 1, 0, 0],
  [0, 0, 1, 0],
];

export const japanese: ColourMatrix = [
  [1.08, 0.04, 0.02, 12],
  [0.02, 1.05, 0.02, 8],
  [0.03, 0.03, 1.1, 14],
];

export const vintage: ColourMatrix = [
  [0.95, 0.12, 0.05, 10],
  [0.08, 0.9, 0.04, 4],
  [0.02, 0.08, 0.72, -6],
];

/** Combines two matrices into one that applies `first` and then `second`. */
export function followedBy([reds, greens, blues]: ColourMatrix, second: ColourMatrix): ColourMatrix {
  const combined = ([red, green, blue, added]: Part): Part => {
    const factor = (i: 0 | 1 | 2 | 3) => red * reds[i] + green * greens[i] + blue * blues[i];
    return [factor(0), factor(1), factor(2), factor(3) + added];
  };
  return [combined(second[0]), combined(second[1]), combined(second[2])];
}

/** Recolours pixel by pixel, because older iPhones ignore the `filter` of a canvas. */
export function recolour(points: Uint8ClampedArray, [reds, greens, blues]: ColourMatrix) {
  const mix = ([ofRed, ofGreen, ofBlue, added]: Part, red: number, green: number, blue: number) =>
    ofRed * red + ofGreen * green + ofBlue * blue + added;
  for (let i = 0; i < points.length; i += 4) {
    const [red = 0, green = 0, blue = 0] = [points[i], points[i + 1], points[i + 2]];
    points[i] = mix(reds, red, green, blue);
    points[i + 1] = mix(greens, red, green, blue);
    points[i + 2] = mix(blues, red, green, blue);
  }
}
