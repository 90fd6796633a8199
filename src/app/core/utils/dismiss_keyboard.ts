import type { TouchEvent } from 'react';

/** In pixels: a finger that taps may slip this far. */
const slip = 20;
/** Where the finger touched the screen. */
let start = 0;

/**
 * For the scrolling part of a page that isn't a `ScrollView`: dragging it closes the keyboard. Moving the caret within
 * the focused field doesn't. Neither does a tap that slips, as the page would move and the tap hit another button.
 */
export const dismissKeyboard = {
  onTouchStart({ touches }: TouchEvent) {
    start = touches[0]?.clientY ?? 0;
  },
  onTouchMove({ touches, target }: TouchEvent) {
    const isDrag = Math.abs((touches[0]?.clientY ?? start) - start) > slip;
    const focused = document.activeElement;
    if (isDrag && focused instanceof HTMLElement && focused !== target) focused.blur();
  },
};
