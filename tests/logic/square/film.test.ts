import { expect, test } from 'vitest';
import { secondsOf } from '@/app/data/models/music_model';
import { filmFilter, liveMatrices } from '@/app/modules/square/camera/film_looks';

const japanese =
  "eq=brightness=0.04:contrast=1.08:saturation=1.12:gamma=1.03,curves=blue='0/0 0.55/0.62 1/1'";

test.each([
  [{ template: 0, beauty: 0, strength: 1 }, ''],
  [{ template: 0, beauty: 3, strength: 0 }, ''],
  [{ template: 1, beauty: 3, strength: 1 }, `${japanese},unsharp=5:5:1.50:3:3:0.0`],
  [
    { template: 0, beauty: 1, strength: 0.2 },
    'smartblur=0.40:-0.18:0.42,eq=brightness=0.004:saturation=1.007',
  ],
  [
    { template: 0, beauty: 2, strength: 1 },
    "eq=brightness=0.040:contrast=1.025:saturation=1.035,curves=blue='0/0 0.58/0.58 1/1'",
  ],
])('the FFmpeg filter for the look %j', (look, filter) => {
  expect(filmFilter(look)).toBe(filter);
});

test('the live preview applies the beauty filter before the template, with offsets divided by 255', () => {
  const [beauty, template] = liveMatrices({ template: 2, beauty: 2, strength: 0.5 }).map((text) =>
    text.split(' ').map(Number),
  );
  expect([beauty?.[0], template?.[0]]).toEqual([1.04, 0.95]);
  expect([beauty?.[4], template?.[14], template?.length]).toEqual([6 / 255, -6 / 255, 20]);
});

test.each([
  ['42.6', 43],
  ['3:05', 185],
  ['1:02:03', 3723],
  ['0', 1],
  ['', 15],
  ['abc', 15],
  ['3:', 15],
])('music of "%s" lasts %i seconds', (text, seconds) => {
  expect(secondsOf(text)).toBe(seconds);
});
