import type { SelfExam } from '@/app/data/models/health/health_self_exam_record';

type Point = [x: number, y: number];
/** A cubic Bézier curve that starts where the last one ended: two control points and its end. */
type Curve = [Point, Point, Point];

const mirror = ([x, y]: Point): Point => [1 - x, y];

/** Completes a symmetrical outline: the left half, followed by its mirror image. */
function whole(start: Point, half: Curve[]): Curve[] {
  const starts = [start, ...half.map(([, , end]) => end)];
  const back = half.map(([one, other], i): Curve => [mirror(other), mirror(one), mirror(starts[i] ?? start)]);
  return [...half, ...back.reverse()];
}

/** An SVG path, with coordinates in fractions of the frame. */
const path = (start: Point, curves: Curve[]) =>
  `M${start}${curves.map((curve) => `C${curve.join(' ')}`).join('')}Z`;

const top: Point = [0.5, 0.002];
const notch: Point = [0.5, 0.075];

/** The outline that the face, tongue or eye has to fit into; `width` and `height` are in design units. */
export const outlines: Record<SelfExam, { width: number; height: number; path: string }> = {
  face: {
    width: 282,
    height: 320,
    path: path(
      top,
      whole(top, [
        [
          [0.265, 0.002],
          [0.087, 0.15],
          [0.078, 0.35],
        ],
        [
          [0.074, 0.388],
          [0.08, 0.424],
          [0.096, 0.439],
        ],
        [
          [0.052, 0.429],
          [0.017, 0.435],
          [0.009, 0.488],
        ],
        [
          [0.003, 0.565],
          [0.025, 0.625],
          [0.073, 0.645],
        ],
        [
          [0.085, 0.65],
          [0.103, 0.653],
          [0.126, 0.654],
        ],
        [
          [0.151, 0.781],
          [0.218, 0.892],
          [0.315, 0.949],
        ],
        [
          [0.374, 0.984],
          [0.435, 0.99],
          [0.5, 0.99],
        ],
      ]),
    ),
  },
  eye: {
    width: 286,
    height: 222,
    path: path(
      [0.013, 0.5],
      [
        [
          [0.14, 0.295],
          [0.308, 0.065],
          [0.45, 0.019],
        ],
        [
          [0.56, -0.017],
          [0.715, 0.11],
          [0.987, 0.5],
        ],
        [
          [0.825, 0.725],
          [0.673, 0.943],
          [0.5, 0.985],
        ],
        [
          [0.327, 0.943],
          [0.175, 0.725],
          [0.013, 0.5],
        ],
      ],
    ),
  },
  tongue: {
    width: 286,
    height: 286,
    path: path(
      notch,
      whole(notch, [
        [
          [0.466, 0.035],
          [0.41, 0.01],
          [0.35, 0.01],
        ],
        [
          [0.283, 0.01],
          [0.236, 0.037],
          [0.196, 0.083],
        ],
        [
          [0.137, 0.154],
          [0.079, 0.227],
          [0.015, 0.292],
        ],
        [
          [0.007, 0.397],
          [0.07, 0.525],
          [0.184, 0.633],
        ],
        [
          [0.19, 0.64],
          [0.202, 0.646],
          [0.219, 0.651],
        ],
        [
          [0.222, 0.79],
          [0.275, 0.915],
          [0.385, 0.967],
        ],
        [
          [0.421, 0.984],
          [0.459, 0.989],
          [0.5, 0.989],
        ],
      ]),
    ),
  },
};
