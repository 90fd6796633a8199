import { expect, test } from 'vitest';
import {
  type Light,
  lightOf,
  SteadyPicture,
} from '@/app/modules/health/tools/self_exam/controllers/steady_picture';

const still = { mean: 120, variance: 900 };

/** Returns the frame at which the photo is taken. `lights` are the measured frames; the last one repeats. */
function photoAt(...lights: Light[]) {
  const steady = new SteadyPicture();
  const measured: number[] = [];
  for (let frame = 1; frame <= 80; frame++) {
    const look = () => {
      measured.push(frame);
      return lights[measured.length - 1] ?? (lights.at(-1) as Light);
    };
    if (steady.checkFrame(look)) return { frame, measured };
  }
  return { frame: 0, measured };
}

test('a clear, still picture is taken at the 35th frame, and later when it moves', () => {
  expect(photoAt(still)).toEqual({ frame: 35, measured: [15, 20, 25, 30, 35] });
  expect(photoAt(still, { mean: 124, variance: 900 }).frame).toBe(45);
  expect(photoAt(still, { mean: 120, variance: 1020 }).frame).toBe(45);
});

test.each([
  [45, 900],
  [205, 900],
  [120, 220],
  [120, 3600],
])('a picture of brightness %i and contrast %i is never taken', (mean, variance) => {
  expect(photoAt({ mean, variance }).frame).toBe(0);
});

test('lightOf returns the mean and the variance of the brightness', () => {
  expect(lightOf(new Uint8ClampedArray())).toEqual({ mean: 0, variance: 0 });
  expect(lightOf(Uint8ClampedArray.of(100, 100, 100, 255, 160, 160, 160, 255))).toEqual({
    mean: 130,
    variance: 900,
  });
});
