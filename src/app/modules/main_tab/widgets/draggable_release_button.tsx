import { type PointerEvent, useLayoutEffect, useRef } from 'react';
import { MainTabs } from '@/app/core/navigation/main_tabs';
import { useController } from '@/app/core/navigation/use_controller';
import { unit } from '@/app/core/theme/scaling';
import { ReleaseWidget } from '@/app/core/widgets/button/release_widget';
import css from './draggable_release_button.module.css';
import { type Field, firstPlace, keepInside, type Place, snapToSide } from './release_button_place';

/** A finger wanders this far, in pixels, before a tap becomes a drag. */
const slop = 8;

/** The layer's paddings are the insets that the button keeps clear of. */
function measure(layer: HTMLElement): Field {
  const { paddingTop, paddingBottom } = getComputedStyle(layer);
  return {
    width: layer.clientWidth,
    height: layer.clientHeight,
    top: Number.parseFloat(paddingTop),
    tabArea: Number.parseFloat(paddingBottom),
    w: unit.w,
  };
}

/** The publish button, which floats over the tabs. When it is dropped, it moves to the nearer side. */
export function DraggableReleaseButton() {
  const { publishButton } = useController(MainTabs).guideTargets;
  const layer = useRef<HTMLDivElement>(null);
  const field = useRef<Field>(undefined);
  const place = useRef<Place>(undefined);
  /** Where the resident dropped it, kept while there is no room for it there, as after the phone was rotated. */
  const chosen = useRef<Place>(undefined);
  const finger = useRef({ x: 0, y: 0, isDragging: false });

  /** Sets the style directly, so that dragging doesn't render anything. */
  function move(to: Place) {
    place.current = to;
    publishButton.current?.style.setProperty('transform', `translate(${to.left}px, ${to.top}px)`);
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: `move` only uses refs
  useLayoutEffect(() => {
    const area = layer.current as HTMLElement;
    // The observer also reports the first size, before the first paint.
    const observer = new ResizeObserver(() => {
      const now = measure(area);
      field.current = now;
      move(chosen.current ? snapToSide(keepInside(chosen.current, now), now) : firstPlace(now));
    });
    observer.observe(area);
    return () => observer.disconnect();
  }, []);

  function down({ clientX: x, clientY: y, pointerId, target }: PointerEvent) {
    // Needed for a mouse, which may leave the button while it drags. Touches are captured anyway.
    (target as Element).setPointerCapture(pointerId);
    finger.current = { x, y, isDragging: false };
  }

  function drag({ buttons, clientX: x, clientY: y }: PointerEvent) {
    const { current: last } = finger;
    if (buttons === 0 || !place.current || !field.current) return;
    if (!last.isDragging && Math.hypot(x - last.x, y - last.y) < slop) return;
    finger.current = { x, y, isDragging: true };
    const { left, top } = place.current;
    move(keepInside({ left: left + x - last.x, top: top + y - last.y }, field.current));
  }

  function drop() {
    if (!finger.current.isDragging || !place.current || !field.current) return;
    const { left, top } = snapToSide(place.current, field.current);
    move({ left, top });
    chosen.current = { left: left < field.current.width / 2 ? 0 : Number.POSITIVE_INFINITY, top };
  }

  return (
    <div ref={layer} className={css.layer}>
      <div
        ref={publishButton}
        className={css.button}
        data-floats
        onPointerDown={down}
        onPointerMove={drag}
        onPointerUp={drop}
        onPointerCancel={drop}
        onClickCapture={(event) => finger.current.isDragging && event.stopPropagation()}
      >
        <ReleaseWidget />
      </div>
    </div>
  );
}
