import { type PointerEvent, useLayoutEffect, useRef } from 'react';
import { useController } from '@/app/core/navigation/use_controller';
import { unit } from '@/app/core/theme/scaling';
import { ReleaseWidget } from '@/app/core/widgets/button/release_widget';
import { MainTabController } from '../controllers/main_tab_controller';
import css from './draggable_release_button.module.css';
import { type Field, firstPlace, keepInside, type Place, snapToSide } from './release_button_place';

/** A finger wanders this far, in pixels, before a tap becomes a drag. */
const slop = 8;

/** The publish button floats over the tabs and rests wherever the resident drags it. */
export function DraggableReleaseButton() {
  const { publishButton } = useController(MainTabController).guideTargets;
  const layer = useRef<HTMLDivElement>(null);
  const place = useRef<Place>(undefined);
  const finger = useRef({ x: 0, y: 0, isDragging: false });

  /** The layer's paddings are the insets that the button keeps clear of. */
  function field(): Field {
    const { clientWidth: width, clientHeight: height } = layer.current as HTMLElement;
    const { paddingTop, paddingBottom } = getComputedStyle(layer.current as HTMLElement);
    return {
      width,
      height,
      top: Number.parseFloat(paddingTop),
      tabArea: Number.parseFloat(paddingBottom),
      w: unit.w,
    };
  }

  function move(to: Place) {
    place.current = to;
    if (publishButton.current) {
      publishButton.current.style.transform = `translate(${to.left}px, ${to.top}px)`;
    }
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: `field` and `move` only read refs
  useLayoutEffect(() => {
    const settle = () => move(place.current ? keepInside(place.current, field()) : firstPlace(field()));
    const observer = new ResizeObserver(settle);
    settle();
    observer.observe(layer.current as HTMLElement);
    return () => observer.disconnect();
  }, []);

  function down({ clientX: x, clientY: y }: PointerEvent) {
    finger.current = { x, y, isDragging: false };
  }

  function drag(event: PointerEvent) {
    if (event.buttons === 0 || !place.current) return;
    const { clientX: x, clientY: y } = event;
    const { current: last } = finger;
    if (!last.isDragging) {
      if (Math.hypot(x - last.x, y - last.y) < slop) return;
      // From here on the release is no tap on the button.
      event.currentTarget.setPointerCapture(event.pointerId);
    }
    finger.current = { x, y, isDragging: true };
    const { left, top } = place.current;
    move(keepInside({ left: left + x - last.x, top: top + y - last.y }, field()));
  }

  function drop() {
    if (finger.current.isDragging && place.current) move(snapToSide(place.current, field()));
  }

  return (
    <div ref={layer} className={css.layer}>
      <div
        ref={publishButton}
        className={css.button}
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
