import { type RefObject, useEffect } from 'react';
import { wait } from '@/platform/clock';

/**
 * Browsers go on working for whatever moves in a hidden page, frame by frame, and phones grow warm. So it stands still
 * until the page is seen again.
 */
export function useStandstill(page: RefObject<HTMLElement | null>, isHidden: boolean) {
  useEffect(() => {
    const element = page.current;
    if (!element || !isHidden) return;
    const still = new Set<Animation>();
    const stop = () => {
      for (const animation of document.getAnimations()) {
        const effect = animation.effect as KeyframeEffect;
        if (!element.contains(effect.target) || effect.getTiming().iterations !== Infinity) continue;
        animation.playbackRate = 0;
        still.add(animation);
      }
    };
    // What comes there meanwhile moves, too, as soon as something has measured it.
    let isDue = false;
    const changes = new MutationObserver(async () => {
      if (isDue) return;
      isDue = true;
      await wait(1000);
      isDue = false;
      if (isHidden) stop();
    });
    changes.observe(element, { childList: true, subtree: true });
    stop();
    return () => {
      isHidden = false;
      changes.disconnect();
      for (const animation of still) animation.playbackRate = 1;
    };
  }, [page, isHidden]);
}
