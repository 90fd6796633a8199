import type { EmotionType } from '../models/emotion_type';
import { gesturePoses, type Pose } from './poses';

/** The figure's transform at a progress of 0 to 1: `x` and `y` in units of its 200 x 200 box, `turn` in radians. */
type Motion = (p: number) => { scale?: number; turn?: number; x?: number; y?: number };

export interface Gesture {
  duration: number;
  poses: Pose[];
  motion: Motion;
  /** `Pose.effects` for all poses of the gesture. */
  effects?: string;
}

const { PI, sin, min } = Math;
const easeOutBack = (t: number) => 1 + 2.70158 * (t - 1) ** 3 + 1.70158 * (t - 1) ** 2;

const bounce: Motion = (p) => ({
  scale: 0.985 + 0.015 * easeOutBack(min(1, p / 0.24)),
  turn: sin(2 * PI * p) * 0.008 * (1 - p),
  y: sin(2 * PI * p) * 2.4 * (1 - p),
});
const punch: Motion = (p) => ({ scale: 0.965 + 0.035 * easeOutBack(p), y: -3.6 * sin(PI * p) });
const sway: Motion = (p) => ({ turn: sin(2 * PI * p) * 0.018, x: 3.6 * sin(2 * PI * p) });
const nod: Motion = (p) => ({ turn: -0.012 * sin(PI * p), y: 2.4 * sin(PI * p) });

/** Every gesture runs on `ease-in-out`. */
export const gestures: Partial<Record<EmotionType['name'], Gesture>> = {
  angry: { duration: 1900, poses: gesturePoses.angry, motion: punch, effects: 'steam' },
  worried: { duration: 1900, poses: gesturePoses.worried, motion: sway },
  serious: { duration: 1850, poses: gesturePoses.serious, motion: nod },
  happy: { duration: 1800, poses: gesturePoses.happy, motion: bounce, effects: 'sparkles' },
  shy: { duration: 1700, poses: gesturePoses.shy, motion: bounce, effects: 'hearts' },
  tired: { duration: 1800, poses: gesturePoses.tired, motion: bounce },
};

/** The inverse of `ease-in-out`: the part of the duration (0 to 1) after which `progress` is reached. */
export function momentOf(progress: number): number {
  // `ease-in-out` is a Bézier curve. Its y is 3s² - 2s³, solved for s here; its x has the control points .42 and .58.
  const s = 0.5 - sin(Math.asin(1 - 2 * progress) / 3);
  return 3 * (1 - s) ** 2 * s * 0.42 + 3 * (1 - s) * s ** 2 * 0.58 + s ** 3;
}

/** Converts a formula to keyframes, so that the browser animates without running our code. */
export function keyframes(at: (progress: number) => Keyframe): Keyframe[] {
  const steps = 20;
  return Array.from({ length: steps + 1 }, (_, i) => at(i / steps));
}

export const motionFrames = (motion: Motion) =>
  keyframes((p) => {
    const { scale = 1, turn = 0, x = 0, y = 0 } = motion(p);
    return { transform: `translate(${x / 2}%, ${y / 2}%) rotate(${turn}rad) scale(${scale})` };
  });
