import type { DOMAttributes } from 'react';

/** Milliseconds to record after the button is let go: fingers are faster than the last syllable. */
export const lastSyllable = 300;

/** Returns handlers for a button that records while it is held. */
export function holdToTalk(
  isRecording: boolean,
  start: () => void,
  stop: () => void,
): DOMAttributes<Element> {
  return {
    onPointerDown({ currentTarget, pointerId }) {
      currentTarget.setPointerCapture(pointerId);
      // A double tap by Android's screen reader presses the button, but never lets it go: the next one does.
      if (isRecording && !currentTarget.hasPointerCapture(pointerId)) stop();
      else start();
    },
    onLostPointerCapture: () => stop(),
    onContextMenu: (event) => event.preventDefault(),
  };
}
