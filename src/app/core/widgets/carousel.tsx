import Autoplay from 'embla-carousel-autoplay';
import useEmblaCarousel from 'embla-carousel-react';
import { Children, type ReactNode, useEffect, useState } from 'react';
import { mayGoBack } from '@/app/core/navigation/use_swipe_back';
import { prefersReducedMotion } from '@/platform/reduced_motion';
import css from './carousel.module.css';
import { PageDots } from './page_dots';

interface Props {
  /** One child per page, as wide as the carousel. `--slide` on an element around it sets another width. */
  children: ReactNode;
  /** After the last page comes the first. */
  loop?: boolean;
  /**
   * Turns the page every four seconds; a number sets the interval in milliseconds. Pauses during a touch, and is off
   * with reduced motion.
   */
  autoplay?: boolean | number;
  /** `over` lies on the lower edge of the pages, for banners; `below` is for cards. */
  dots?: 'over' | 'below' | 'none';
  /** The page to begin with. */
  start?: number;
  onChange?: (index: number) => void;
}

/** Pages side by side, to be swiped. */
export function Carousel({ children, loop, autoplay, dots = 'over', start = 0, onChange }: Props) {
  const pages = Children.toArray(children);
  const isMoving = pages.length > 1;
  const [index, setIndex] = useState(start);
  /** Number of dots. There are fewer than pages when the last, narrow ones come into view together. */
  const [stops, setStops] = useState(pages.length);
  const [viewport, carousel] = useEmblaCarousel(
    {
      loop: loop && isMoving,
      startIndex: start,
      align: 'start',
      watchDrag: (_, event) => !mayGoBack(event),
    },
    autoplay && isMoving && !prefersReducedMotion()
      ? [Autoplay({ delay: autoplay === true ? 4000 : autoplay, stopOnInteraction: false })]
      : [],
  );
  useEffect(() => {
    if (!carousel) return;
    const count = () => setStops(carousel.scrollSnapList().length);
    const tell = () => {
      setIndex(carousel.selectedScrollSnap());
      onChange?.(carousel.selectedScrollSnap());
    };
    count();
    tell();
    carousel.on('reInit', count).on('select', tell);
    return () => void carousel.off('reInit', count).off('select', tell);
  }, [carousel, onChange]);
  // Stops autoplay while the carousel is out of view, for example in a hidden tab or under another page.
  useEffect(() => {
    const autoplay = carousel?.plugins().autoplay;
    if (!carousel || !autoplay) return;
    const sight = new IntersectionObserver((changes) => {
      if (changes.at(-1)?.isIntersecting) autoplay.play();
      else autoplay.stop();
    });
    sight.observe(carousel.rootNode());
    return () => sight.disconnect();
  }, [carousel]);
  return (
    <section className={css.carousel} data-dots={dots} data-loop={loop}>
      <div ref={viewport} className={css.view}>
        <div className={css.pages}>{pages}</div>
      </div>
      {stops > 1 && dots !== 'none' && (
        <PageDots
          count={stops}
          index={index}
          onSelect={(page) => {
            carousel?.scrollTo(page);
            // The chosen page stays for a whole interval.
            carousel?.plugins().autoplay?.reset();
          }}
        />
      )}
    </section>
  );
}
