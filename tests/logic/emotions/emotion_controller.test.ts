import { beforeEach, expect, test } from 'vitest';
import { EmotionType } from '@/emotions/models/emotion_type';
import { EmotionController } from '@/emotions/providers/emotion_controller';
import { time } from '../time.ts';

let emotions: EmotionController;
beforeEach(() => {
  time.stop();
  emotions = new EmotionController();
});

test.each([
  [' Happy ', EmotionType.happy],
  ['开心 ', EmotionType.happy],
  ['shocked', EmotionType.angry],
  ['CRYING', EmotionType.tired],
  ['confused', EmotionType.worried],
  ['thinking', EmotionType.serious],
  ['surprised', EmotionType.shy],
  ['neutral', EmotionType.calm],
  ['待机', EmotionType.idle],
  ['excited', EmotionType.idle],
  ['constructor', EmotionType.idle],
  ['', EmotionType.idle],
])('reads the word %j as an emotion', (text, emotion) => {
  expect(EmotionType.fromString(text)).toBe(emotion);
});

test('the gesture of an answer waits until the answer has been presented, and plays once', async () => {
  emotions.updateFromServer('worried');
  expect(emotions.showGesture).toBe(false);
  expect(emotions.playPendingGesture()).toBe(true);
  expect(emotions.showGesture).toBe(true);
  expect(emotions.playPendingGesture()).toBe(false);
  await time.advance(2499);
  expect(emotions.showGesture).toBe(true);
  await time.advance(1);
  expect(emotions.showGesture).toBe(false);
  expect(emotions.currentEmotion).toBe(EmotionType.worried);
});

test('a calm answer has no gesture, and a new question drops the one that waits', () => {
  emotions.updateFromServer('calm');
  expect(emotions.playPendingGesture()).toBe(false);
  emotions.updateFromServer('shy');
  emotions.clearPendingGesture();
  expect(emotions.playPendingGesture()).toBe(false);
});

test('a second tap starts the gesture again and gives it its full time', async () => {
  emotions.setEmotionWithGesture();
  await time.advance(1000);
  expect(emotions.showGesture).toBe(true);
  emotions.setEmotionWithGesture();
  expect(emotions.showGesture).toBe(false);
  await time.advance(2499);
  expect(emotions.showGesture).toBe(true);
  await time.advance(1);
  expect(emotions.showGesture).toBe(false);
});

test("an answer right after a tap takes over, and the tap's timer doesn't end its gesture", async () => {
  emotions.setEmotionWithGesture();
  emotions.updateFromServer('angry');
  await time.advance(2000);
  expect(emotions).toMatchObject({ currentEmotion: EmotionType.angry, showGesture: false });
  emotions.playPendingGesture();
  await time.advance(1000);
  expect(emotions.showGesture).toBe(true);
});
