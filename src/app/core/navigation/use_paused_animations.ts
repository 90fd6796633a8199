import { type RefObject, useEffect } from 'react';
import { clock } from '@/platform/clock';

/** Hidden pages and tabs. A hidden tab stays hidden when the page that it belongs to comes back. */
const hidden = new Set<HTMLElement>();

/**
 * Stops the endless animations of a hidden page until it is visible again. Otherwise browsers go on computing every
 * frame, and phones grow warm.
 */
export function usePausedAnimations(page: RefObject<HTMLElement | null>, isHidden: boolean) {
  useEffect(() => {
    const element = page.current;
    if (!element || !isHidden) return;
    hidden.add(element);
    const still = new Set<Animation>();
    const stop = () => {
      for (const animation of document.getAnimations()) {
        const effect = animation.effect as KeyframeEffect;
        if (!element.contains(effect.target) || effect.getTiming().iterations !== Infinity) continue;
        animation.playbackRate = 0;
        still.add(animation);
      }
    };
    // Elements that are added while the page is hidden are animated as well, as soon as something measures them.
    let cancel: (() => void) | undefined;
    const changes = new MutationObserver(() => {
      cancel ??= clock.after(1000, () => {
        cancel = undefined;
        stop();
      });
    });
    changes.observe(element, { childList: true, subtree: true });
    stop();
    return () => {
      cancel?.();
      changes.disconnect();
      hidden.delete(element);
      for (const animation of still) {
        const { target } = animation.effect as KeyframeEffect;
        if (![...hidden].some((other) => other.contains(target))) animation.playbackRate = 1;
      }
    };
  }, [page, isHidden]);
}
