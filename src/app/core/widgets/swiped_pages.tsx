import useEmblaCarousel from 'embla-carousel-react';
import { useEffect, useState } from 'react';
import { mayGoBack } from '@/app/core/navigation/use_swipe_back';
import { prefersReducedMotion } from '@/platform/reduced_motion';
import css from './swiped_pages.module.css';
import type { PagesProps } from './tabs';

/** For the `pages` of `Tabs`: a swipe turns them, too. Each page is mounted when it first comes into view. */
export function SwipedPages({ words, chosen, onChoose, page }: PagesProps) {
  // Never changes: after a change of options, the pages would jump to their place instead of sliding there.
  const [startIndex] = useState(chosen);
  const [opened, setOpened] = useState([chosen]);
  const [viewport, pages] = useEmblaCarousel({
    startIndex,
    duration: 20,
    // Otherwise, the edge of the neighbouring page would already count as in view.
    inViewThreshold: 0.01,
    watchDrag: (_, event) => !mayGoBack(event),
  });
  useEffect(() => {
    if (!pages) return;
    const open = () => setOpened((before) => [...new Set([...before, ...pages.slidesInView()])]);
    const tell = () => onChoose(pages.selectedScrollSnap());
    pages.on('slidesInView', open).on('select', tell);
    return () => void pages.off('slidesInView', open).off('select', tell);
  }, [pages, onChoose]);
  useEffect(() => {
    if (!pages || pages.selectedScrollSnap() === chosen) return;
    // Jumps to a page further away, without scrolling through those between.
    const isFar = Math.abs(pages.selectedScrollSnap() - chosen) > 1;
    pages.scrollTo(chosen, isFar || prefersReducedMotion());
  }, [pages, chosen]);
  return (
    <div ref={viewport} className={css.view}>
      <div className={css.pages}>
        {words.map((word, tab) => (
          <div key={word} role="tabpanel" aria-label={word} inert={tab !== chosen}>
            {(tab === chosen || opened.includes(tab)) && page(tab)}
          </div>
        ))}
      </div>
    </div>
  );
}
