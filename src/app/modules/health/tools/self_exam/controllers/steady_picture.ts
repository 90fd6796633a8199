/** How bright a picture is, from 0 to 255, and how much that differs within it. */
export interface Light {
  mean: number;
  variance: number;
}

/** `pixels` are RGBA values, as in an `ImageData`. */
export function lightOf(pixels: Uint8ClampedArray): Light {
  let [sum, squares] = [0, 0];
  const count = pixels.length / 4;
  if (count === 0) return { mean: 0, variance: 0 };
  for (let i = 0; i < pixels.length; i += 4) {
    const [red = 0, green = 0, blue = 0] = pixels.subarray(i, i + 3);
    const luma = Math.round(0.299 * red + 0.587 * green + 0.114 * blue);
    sum += luma;
    squares += luma * luma;
  }
  const mean = sum / count;
  return { mean, variance: Math.max(0, squares / count - mean * mean) };
}

/** Neither too dark nor too bright, and with more contrast than a bare wall. */
const isClear = ({ mean, variance }: Light) => mean > 45 && mean < 205 && variance > 220 && variance < 3600;
const isLike = (one: Light, other: Light) =>
  Math.abs(one.mean - other.mean) < 3.6 && Math.abs(one.variance - other.variance) < 120;

/** Skips frames while the camera adjusts to the light, then measures every fifth until five in a row are steady. */
const [warmUp, every, wanted] = [12, 5, 5];

/** Detects when the camera's picture is well lit and still. */
export class SteadyPicture {
  #frames = 0;
  #streak = 0;
  #last?: Light;

  /** Called for each frame. Returns true once the picture is steady; `measure` is only called for some frames. */
  checkFrame(measure: () => Light): boolean {
    this.#frames += 1;
    if (this.#frames < warmUp || this.#frames % every !== 0) return false;
    const light = measure();
    this.#streak = isClear(light) && isLike(light, this.#last ?? light) ? this.#streak + 1 : 0;
    this.#last = light;
    return this.#streak >= wanted;
  }
}
