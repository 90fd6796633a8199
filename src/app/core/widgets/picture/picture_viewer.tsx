import { type DOMAttributes, type PropsWithChildren, useEffect, useMemo, useRef, useState } from 'react';
import Lightbox, {
  ACTION_CLOSE,
  type ComponentProps,
  type ControllerRef,
  createModule,
  LightboxRoot,
  MODULE_NO_SCROLL,
  MODULE_PORTAL,
  type Plugin,
  type RenderSlideProps,
  useEvents,
} from 'yet-another-react-lightbox';
import Zoom from 'yet-another-react-lightbox/plugins/zoom';
import 'yet-another-react-lightbox/styles.css';
import { nav } from '@/app/core/navigation/navigator';
import { preventFling } from '@/app/core/utils/prevent_fling';
import { Icon } from '@/app/core/widgets/icon';
import { PageDots } from '@/app/core/widgets/page_dots';
import broken from '@/assets/images/picture_broken.svg?raw';
import { clock } from '@/platform/clock';
import css from './picture_viewer.module.css';

declare module 'yet-another-react-lightbox' {
  interface SlideTypes {
    /** The library enlarges its own image slides only up to their resolution; these always up to four times. */
    picture: { type: 'picture'; src: string };
  }
}

interface Props {
  pictures: string[];
  /** Index of the first picture to show. */
  start?: number;
  onChange?: (index: number) => void;
  /** Makes the viewer full-screen; called when a tap or a swipe down closes it. Without it, it is part of a page. */
  onClose?: () => void;
}

/** Swipe between pictures, enlarge them with two fingers or a double tap. It fills the box around it. */
export function PictureViewer({ pictures, start = 0, onChange, onClose }: Props) {
  const [index, setIndex] = useState(Math.max(0, Math.min(start, pictures.length - 1)));
  const controller = useRef<ControllerRef>(null);
  const key = pictures.join('\n');
  // A new `slides` array makes the library jump back to `index`, even during a swipe.
  // biome-ignore lint/correctness/useExhaustiveDependencies: so they only change with the pictures
  const shown = useMemo(
    () => ({
      slides: pictures.map((src) => ({ type: 'picture' as const, src })),
      index: Math.min(index, pictures.length - 1),
    }),
    [key],
  );
  const isFullScreen = onClose !== undefined;
  const tap = useSingleTap(onClose);
  return (
    <div
      ref={isFullScreen ? preventFling : holdEnlarged}
      className={css.viewer}
      data-covers={isFullScreen || undefined}
      {...tap}
    >
      <Lightbox
        open
        close={onClose}
        {...shown}
        plugins={[Zoom, InPlace]}
        carousel={{ finite: isFullScreen || pictures.length < 2, padding: 0, spacing: '5%' }}
        controller={{ ref: controller, closeOnPullDown: isFullScreen, focus: isFullScreen }}
        toolbar={{ buttons: [] }}
        zoom={{ supports: ['picture'], maxZoom: 4, pinchZoomV4: true }}
        render={{ slide: drawSlide, buttonPrev: () => null, buttonNext: () => null, buttonZoom: () => null }}
        labels={{
          Slide: '图片',
          Carousel: '图片',
          'Photo gallery': '图片',
          '{index} of {total}': '第{index}张，共{total}张',
        }}
        on={{
          view({ index: current }) {
            setIndex(current);
            onChange?.(current);
          },
        }}
      />
      {pictures.length > 1 && (
        <PageDots
          count={pictures.length}
          index={index}
          onSelect={(chosen) => {
            const count = chosen - index;
            if (count > 0) controller.current?.next({ count });
            if (count < 0) controller.current?.prev({ count: -count });
          }}
        />
      )}
    </div>
  );
}

/** Opens pictures over the whole screen, the one at `start` first. */
export const showPictures = (pictures: string[], start = 0) =>
  nav.cover((close) => <PictureViewer pictures={pictures} start={start} onClose={close} />);

/** A finger on an enlarged picture moves the picture, not the page around it. */
function holdEnlarged(box: HTMLElement | null) {
  const hold = (event: TouchEvent) => {
    if ((event.target as Element).closest('.yarl__slide_wrapper_interactive')) event.stopPropagation();
  };
  box?.addEventListener('touchstart', hold, { passive: true });
  return () => box?.removeEventListener('touchstart', hold);
}

/** Calls `onTap` 300 ms after a tap, unless a second one follows: a double tap enlarges the picture. */
function useSingleTap(onTap?: () => void): Pick<DOMAttributes<Element>, 'onPointerDown' | 'onClick'> {
  const down = useRef({ x: 0, y: 0, at: Number.NEGATIVE_INFINITY, isSecond: false, cancel() {} });
  if (!onTap) return {};
  return {
    onPointerDown({ clientX: x, clientY: y, timeStamp: at }) {
      down.current.cancel();
      down.current = { x, y, at, isSecond: at - down.current.at < 300, cancel() {} };
    },
    onClick({ clientX, clientY }) {
      const { x, y, isSecond } = down.current;
      // With a mouse, a drag also ends with a click.
      if (isSecond || Math.hypot(clientX - x, clientY - y) > 10) return;
      down.current.cancel = clock.after(300, onTap);
    },
  };
}

/** Renders the viewer inside its parent instead of in the library's own layer over the whole page. */
const InPlace: Plugin = ({ remove, replace }) => {
  remove(MODULE_NO_SCROLL);
  replace(MODULE_PORTAL, createModule(MODULE_PORTAL, Frame));
};

function Frame({ children, close }: PropsWithChildren<ComponentProps>) {
  const { subscribe } = useEvents();
  useEffect(() => subscribe(ACTION_CLOSE, () => close()), [subscribe, close]);
  return <LightboxRoot className={css.frame}>{children}</LightboxRoot>;
}

const drawSlide = ({ slide, rect }: RenderSlideProps) =>
  slide.type === 'picture' && <Slide key={slide.src} src={slide.src} {...rect} />;

function Slide({ src, ...room }: { src: string; width: number; height: number }) {
  const [proportion, setProportion] = useState(0);
  const [hasFailed, setHasFailed] = useState(false);
  if (hasFailed || !src)
    return <Icon svg={broken} color="currentColor" className={css.broken} label="图片加载失败" />;
  const width = Math.min(room.width, room.height * proportion);
  return (
    <>
      {!proportion && <i className={`spin ${css.wait}`} />}
      <img
        src={src}
        alt=""
        style={proportion ? { width, height: width / proportion } : { opacity: 0 }}
        onLoad={({ currentTarget: { naturalWidth, naturalHeight } }) =>
          setProportion(naturalWidth / naturalHeight || 1)
        }
        onError={() => setHasFailed(true)}
      />
    </>
  );
}
