import { makeAutoObservable } from 'mobx';
import { clock } from '@/platform/clock';
import { EmotionType } from '../models/emotion_type';

const GESTURE_MS = 2500;

/** Which mood 小屿 is in, and whether it shows that mood's gesture right now. */
export class EmotionController {
  currentEmotion = EmotionType.idle;
  showGesture = false;

  /** A gesture that waits until the answer has been spoken. */
  #hasPendingGesture = false;
  /** Raised by every change, so that a delayed step can tell that it was overtaken. */
  #gestureToken = 0;

  constructor() {
    makeAutoObservable(this);
  }

  updateFromServer(text: string) {
    const emotion = EmotionType.fromString(text);
    const { hasGesture } = emotion;
    const same = emotion === this.currentEmotion && hasGesture === this.#hasPendingGesture;
    if (same && !this.showGesture) return;
    this.#gestureToken++;
    this.currentEmotion = emotion;
    this.#hasPendingGesture = hasGesture;
    this.showGesture = false;
  }

  /** The resident tapped 小屿. */
  setEmotionWithGesture() {
    const token = ++this.#gestureToken;
    this.currentEmotion = EmotionType.happy;
    this.#hasPendingGesture = false;
    this.showGesture = false;
    // Off and on again: a second tap starts the gesture from its beginning.
    queueMicrotask(() => {
      if (token === this.#gestureToken) this.showGesture = true;
    });
    this.#scheduleGestureEnd(token);
  }

  /** True when a gesture was waiting and has started. */
  playPendingGesture(): boolean {
    if (!this.#hasPendingGesture) return false;
    this.#hasPendingGesture = false;
    this.showGesture = true;
    this.#scheduleGestureEnd(++this.#gestureToken);
    return true;
  }

  /** Resets the mood when another resident signs in. */
  reset() {
    this.clearPendingGesture();
    this.currentEmotion = EmotionType.idle;
  }

  clearPendingGesture() {
    this.#gestureToken++;
    this.#hasPendingGesture = false;
    this.showGesture = false;
  }

  #scheduleGestureEnd(token: number) {
    clock.after(GESTURE_MS, () => {
      if (token === this.#gestureToken) this.showGesture = false;
    });
  }
}
