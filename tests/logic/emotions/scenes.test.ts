import { beforeEach, expect, test, vi } from 'vitest';
import { EmotionType } from '@/emotions/models/emotion_type';
import type { Figure } from '@/emotions/widgets/figure';
import { gesturePoses, type Pose, restingPoses, talkingPoses } from '@/emotions/widgets/poses';
import { time } from '../time.ts';

const wipe = vi.hoisted(() => vi.fn());
vi.mock('@/emotions/widgets/emotion_effects', () => ({ paintEffects: () => wipe }));
vi.stubGlobal('matchMedia', () => ({ matches: false }));
const { play } = await import('@/emotions/widgets/scenes');

let worn: Pose[];
let figure: Figure;
beforeEach(() => {
  time.stop();
  worn = [];
  wipe.mockClear();
  figure = {
    box: { animate: () => ({ cancel() {} }) },
    setPose: (pose: Pose) => worn.push(pose),
  } as unknown as Figure;
});

test('a gesture shows its poses one after the other, then 小屿 rests in its mood', async () => {
  play(figure, EmotionType.tired, false, true);
  await time.advance(1799);
  expect(worn).toEqual(gesturePoses.tired);
  expect(wipe).not.toHaveBeenCalled();
  await time.advance(1);
  expect(worn.at(-1)).toBe(restingPoses.tired);
  expect(wipe).toHaveBeenCalled();
  await time.advance(5000);
  expect(worn).toHaveLength(8);
});

test('talking interrupts a gesture and repeats its own ten poses until it ends', async () => {
  const endGesture = play(figure, EmotionType.tired, false, true);
  await time.advance(300);
  endGesture();
  expect(wipe).toHaveBeenCalled();
  worn = [];
  const endTalk = play(figure, EmotionType.tired, true, true);
  await time.advance(1667 + 1);
  expect(worn).toEqual([...talkingPoses, talkingPoses[0]]);
  endTalk();
  await time.advance(5000);
  expect(worn).toHaveLength(11);
});
