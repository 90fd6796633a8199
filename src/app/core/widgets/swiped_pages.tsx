import useEmblaCarousel from 'embla-carousel-react';
import { useEffect, useState } from 'react';
import { edge } from '@/app/core/navigation/use_swipe_back';
import css from './swiped_pages.module.css';
import type { PagesProps } from './tabs';

const littleMotion = '(prefers-reduced-motion: reduce)';

/** For `Tabs`: pages side by side, that a finger turns as well. Each is made when it first comes into view. */
export function SwipedPages({ words, chosen, onChoose, page }: PagesProps) {
  const [opened, setOpened] = useState([chosen]);
  const [viewport, pages] = useEmblaCarousel({
    startIndex: chosen,
    duration: 20,
    // The neighbour's edge alone is no view.
    inViewThreshold: 0.01,
    // There, the whole screen is swiped back.
    watchDrag: (_, event) => !('touches' in event) || (event.touches[0]?.clientX ?? 0) >= edge,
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
    // Whoever taps a word further on doesn't ask for the pages between.
    const isFar = Math.abs(pages.selectedScrollSnap() - chosen) > 1;
    pages.scrollTo(chosen, isFar || matchMedia(littleMotion).matches);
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
