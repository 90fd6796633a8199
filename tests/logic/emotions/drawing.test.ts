import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { armSwing } from '@/emotions/widgets/arm_swing';
import { gestures, momentOf } from '@/emotions/widgets/gestures';
import { restingPoses, talkingPoses } from '@/emotions/widgets/poses';

const drawing = readFileSync('src/assets/brand/character/character.svg', 'utf8');

test('the drawing has every layer that a pose asks for', () => {
  const layers = new Set(Array.from(drawing.matchAll(/<g id="([^"]+)"/g), ([, name]) => name));
  const gesturePoses = Object.values(gestures).flatMap(({ poses, effects }) =>
    poses.map((pose) => ({ ...pose, effects })),
  );
  const missing = [...talkingPoses, ...Object.values(restingPoses), ...gesturePoses]
    .flatMap((pose) => [
      ...(['eyes', 'mouth', 'cheeks', 'brows', 'effects'] as const)
        .filter((layer) => pose[layer] && pose[layer] !== 'none')
        .map((layer) => [`${layer}-${pose[layer]}`]),
      ...['left', 'right'].map((side, i) => [
        `arm-${side}-${pose.arms[i]}`,
        `front-arm-${side}-${pose.arms[i]}`,
      ]),
    ])
    .filter((names) => !names.some((name) => layers.has(name)));
  expect(missing).toEqual([]);
});

test('an arm swings exactly from one outline to another, without leaps', () => {
  const arms = Array.from(
    drawing.matchAll(/id="(?:front-)?arm-right-\w+"[^>]*><path d="([^"]+)"/g),
    (m) => m[1],
  );
  expect(arms).toHaveLength(10);
  const numbers = (outline = '') => outline.match(/-?[\d.]+/g)?.map(Number) ?? [];
  const farthest = (one: string | undefined, other: string | undefined) => {
    const points = numbers(other);
    return Math.max(...numbers(one).map((value, i) => Math.abs(value - (points[i] ?? Number.NaN))));
  };
  for (const from of arms) {
    for (const to of arms) {
      const steps = armSwing(from ?? '', to ?? '').map(({ outline }) => outline);
      expect(farthest(steps[0], from)).toBeLessThan(0.11);
      expect(farthest(steps.at(-1), to)).toBeLessThan(0.11);
      // A point that leaps between two steps shows as a flicker.
      for (let i = 1; i < steps.length; i++) expect(farthest(steps[i], steps[i - 1])).toBeLessThan(25);
    }
  }
});

test('momentOf is the inverse of ease-in-out', () => {
  const easeInOut = (time: number) => {
    let [low, high] = [0, 1];
    const at = (s: number, a: number, b: number) =>
      3 * (1 - s) ** 2 * s * a + 3 * (1 - s) * s ** 2 * b + s ** 3;
    for (let i = 0; i < 40; i++) {
      const middle = (low + high) / 2;
      if (at(middle, 0.42, 0.58) < time) low = middle;
      else high = middle;
    }
    return at(low, 0, 1);
  };
  for (const progress of [0, 1 / 7, 0.5, 0.9, 1]) {
    expect(easeInOut(momentOf(progress))).toBeCloseTo(progress, 6);
  }
});
