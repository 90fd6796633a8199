import { Debounce } from '@/app/core/utils/debounce';
import { systemName } from '@/platform/native';

/** The sizes of one design unit in CSS pixels, for code that has to calculate; style sheets use the variables. */
export const unit = { w: 1, h: 1, r: 1, sp: 1 };

function setUnits(width: number, height: number) {
  const before = { ...unit };
  // Held sideways, a phone shows more of the design instead of twice its size.
  unit.w = unit.sp = Math.min(width, Math.max(height, 375)) / 375;
  // In split screen, rows keep a height that a finger can hit.
  unit.h = Math.max(height, 700) / 812;
  unit.r = Math.min(unit.w, unit.h);
  for (const name of ['w', 'h', 'r', 'sp'] as const) {
    // Only if changed: every length in the app depends on these variables.
    if (unit[name] !== before[name])
      document.documentElement.style.setProperty(`--${name}`, `${unit[name]}px`);
  }
}

/** Sets the units from the window's size before the first render, so that the first page is laid out only once. */
export const fitWindow = () => setUnits(window.innerWidth, window.innerHeight);

/** The field that the resident types in. */
const focusedField = () => document.activeElement?.closest('input, textarea, [contenteditable]');

/** Keeps the design units in step with the size of the app's box, and the box clear of the on-screen keyboard. */
export function followSize(box: HTMLElement) {
  let width = 0;
  let height = 0;
  const measure = () => {
    // For pages that have another layout above the keyboard.
    box.toggleAttribute('data-low', box.clientWidth / box.clientHeight > 0.75);
    const field = focusedField();
    const shrunk = box.clientWidth === width && box.clientHeight < height;
    // The on-screen keyboard has opened. The units stay as they are, and the field is scrolled into view.
    if (field && shrunk) return field.scrollIntoView({ block: 'nearest' });
    width = box.clientWidth;
    height = box.clientHeight;
    setUnits(width, height);
  };
  measure();
  const observer = new ResizeObserver(measure);
  observer.observe(box);

  // iPhones lay the keyboard over the page. Android's web view gets smaller by itself, and from version 139 on, its
  // `visualViewport` leaves out the keyboard's height twice for a moment.
  const viewport = systemName() === 'Android' ? null : window.visualViewport;
  const clearKeyboard = () => {
    // Not `innerHeight`: while an iPhone has scrolled the page up for the keyboard, it leaves out the part above the screen.
    const whole = document.documentElement.clientHeight;
    const visible = viewport?.height ?? whole;
    // Without a focused field, the keyboard is that of another app. iPhones may count it when the resident comes from there.
    const isTyping = !!focusedField() && whole - visible > 100;
    box.style.height = isTyping ? `${visible}px` : '';
    // The keyboard covers the phone's bottom inset, so nothing needs to be kept free.
    box.style.setProperty('--bottom', isTyping ? '0px' : '');
    window.scrollTo(0, 0);
  };
  const following = new AbortController();
  const { signal } = following;
  viewport?.addEventListener('resize', clearKeyboard, { signal });
  // iPhones scroll the page up for the keyboard, and let residents scroll it on.
  viewport?.addEventListener('scroll', clearKeyboard, { signal });
  // Both events may be missing: if the keyboard is as high as that of the app before, and on iOS 26 after some time in the
  // background.
  const later = new Debounce(500);
  const lookAgain = () => later.call(clearKeyboard);
  box.addEventListener('focusin', lookAgain, { signal });
  box.addEventListener('focusout', lookAgain, { signal });
  return () => {
    observer.disconnect();
    following.abort();
  };
}
