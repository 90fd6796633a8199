import { observer } from 'mobx-react-lite';
import { useEffect, useLayoutEffect, useRef } from 'react';
import { Entry } from './entry';
import { FailureBoundary } from './failure_boundary';
import { nav, type Overlay } from './navigator';
import css from './navigator.module.css';
import type { StackItem } from './stack_item';
import { enter, leave } from './transitions';
import { EntryContext } from './use_controller';
import { useFocus } from './use_focus';
import { usePausedAnimations } from './use_paused_animations';
import { usePullDown } from './use_pull_down';
import { useSwipeBack } from './use_swipe_back';

export const NavigatorView = observer(function NavigatorView() {
  const root = useRef<HTMLDivElement>(null);
  useSwipeBack(root);
  const covering = nav.stack.findLastIndex((item) => item instanceof Entry && item.phase === 'settled');
  return (
    <div
      ref={root}
      className={css.stack}
      data-moving={nav.stack.some(({ phase }) => phase === 'entering' || phase === 'leaving') || undefined}
    >
      {nav.stack.map((item, i) =>
        item instanceof Entry ? (
          <PageFrame key={item.id} entry={item} covered={i < covering} />
        ) : (
          <OverlayFrame key={item.id} overlay={item as Overlay} />
        ),
      )}
    </div>
  );
});

const PageFrame = observer(function PageFrame({ entry, covered }: { entry: Entry; covered: boolean }) {
  const frame = useMotion(entry);
  usePausedAnimations(frame, covered);
  useFocus(frame, entry);
  useEffect(() => entry.drawn(), [entry]);
  return (
    <main
      ref={frame}
      className={css.page}
      data-route={entry.name}
      data-item={entry.id}
      data-covered={covered || undefined}
      inert={isOutOfReach(entry)}
    >
      <EntryContext value={entry}>
        <FailureBoundary onLeave={entry.below && entry.close}>
          <entry.view />
        </FailureBoundary>
      </EntryContext>
    </main>
  );
});

/**
 * Whether the page is `inert`. It only becomes so once the page above has come in: the browser then recalculates the
 * whole page, which would delay the animation. Until then, `.stack::after` blocks taps.
 */
function isOutOfReach(entry: Entry) {
  const { top } = nav;
  return top !== entry && !(top instanceof Entry && top.phase === 'entering' && top.below === entry);
}

const OverlayFrame = observer(function OverlayFrame({ overlay }: { overlay: Overlay }) {
  const frame = useMotion(overlay);
  usePullDown(frame, overlay);
  const title = useFocus(frame, overlay);
  const close = (result?: unknown) => nav.close(overlay, result);
  return (
    <div
      ref={frame}
      className={`${css.overlay} ${overlay.className}`}
      data-item={overlay.id}
      inert={overlay !== nav.top}
      aria-hidden={!overlay.isOpen || undefined}
    >
      <button
        type="button"
        className={css.veil}
        data-undimmed={overlay.undimmed}
        aria-label="关闭"
        tabIndex={-1}
        onClick={() => nav.dismiss(overlay)}
      />
      <section
        className={css[overlay.kind]}
        data-sheet={overlay.kind === 'sheet' || undefined}
        role="dialog"
        aria-labelledby={title}
      >
        <EntryContext value={overlay.page}>
          <FailureBoundary onLeave={close}>{overlay.content(close)}</FailureBoundary>
        </EntryContext>
      </section>
    </div>
  );
});

function useMotion(item: StackItem) {
  const frame = useRef<HTMLElement & HTMLDivElement>(null);
  useLayoutEffect(() => {
    const element = frame.current;
    if (element && item.phase === 'entering') enter(item, element).then(() => nav.settled(item));
  }, [item]);
  const leaving = item.phase === 'leaving';
  useLayoutEffect(() => {
    const element = frame.current;
    if (element && leaving) leave(item, element).then(() => nav.discard(item));
  }, [item, leaving]);
  return frame;
}
