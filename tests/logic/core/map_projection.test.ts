import { expect, test } from 'vitest';
import { metresPerPixel, offsetBetween, pointAt } from '@/app/core/utils/map_projection';

const weihai = { latitude: 37.5133, longitude: 122.1204 };

test('map offsets are true to scale, and pointAt reverses offsetBetween', () => {
  // Half a degree north of the equator, and one east, on a world 256 pixels wide.
  const { x, y } = offsetBetween({ latitude: 0, longitude: 0 }, { latitude: 0.5, longitude: 1 }, 0);
  expect(x).toBeCloseTo(256 / 360, 9);
  expect(y).toBeCloseTo(-128 / 360, 4);

  const by = { x: 150, y: -90 };
  const there = pointAt(weihai, by, 16);
  const back = offsetBetween(weihai, there, 16);
  expect(back.x).toBeCloseTo(by.x, 5);
  expect(back.y).toBeCloseTo(by.y, 5);
  // One degree of latitude is 111.3 kilometres.
  const north = (there.latitude - weihai.latitude) * 111_319;
  expect(90 * metresPerPixel(weihai.latitude, 16)).toBeCloseTo(north, 0);

  expect(Number.isFinite(offsetBetween(weihai, { latitude: 90, longitude: 0 }, 16).y)).toBe(true);
});
