interface Pull {
  /** Whether a finger that comes down here may pull. */
  accepts(touch: Touch): boolean;
  /** The first movement in the right direction; answers whether it is taken. */
  start(target: Element): boolean;
  /** Pixels from where the finger came down, never negative. */
  move(distance: number): void;
  end(distance: number, isFlick: boolean): void;
}

/**
 * Follows a finger that pulls something to the right (x) or down (y).
 * Touch events, because only a refused first `touchmove` keeps a scrolling list under the finger still.
 */
export function onPull(area: HTMLElement, axis: 'x' | 'y', pull: Pull): () => void {
  let from: { x: number; y: number; at: number; target: Element } | undefined;
  let isPulling = false;
  let distance = 0;

  const down = (event: TouchEvent) => {
    // A second finger changes nothing, unless what the first one held has gone away under it.
    if (isPulling && from?.target.isConnected) return;
    isPulling = false;
    const touch = event.touches[0];
    const takes = touch && event.touches.length === 1 && pull.accepts(touch);
    from = takes
      ? { x: touch.clientX, y: touch.clientY, at: event.timeStamp, target: event.target as Element }
      : undefined;
  };

  const move = (event: TouchEvent) => {
    const touch = event.touches[0];
    if (!from || !touch) return;
    const moved = { x: touch.clientX - from.x, y: touch.clientY - from.y };
    if (!isPulling) {
      const across = axis === 'x' ? moved.y : moved.x;
      if (moved[axis] <= Math.abs(across) || !pull.start(from.target)) {
        from = undefined;
        return;
      }
      isPulling = true;
    }
    event.preventDefault();
    distance = Math.max(0, moved[axis]);
    pull.move(distance);
  };

  const up = (event: TouchEvent) => {
    if (!from || !isPulling) return;
    const isFlick = distance / Math.max(1, event.timeStamp - from.at) > 0.3;
    from = undefined;
    isPulling = false;
    pull.end(event.type === 'touchend' ? distance : 0, isFlick);
  };

  area.addEventListener('touchstart', down, { passive: true });
  area.addEventListener('touchmove', move, { passive: false });
  area.addEventListener('touchend', up);
  area.addEventListener('touchcancel', up);
  return () => {
    area.removeEventListener('touchstart', down);
    area.removeEventListener('touchmove', move);
    area.removeEventListener('touchend', up);
    area.removeEventListener('touchcancel', up);
  };
}
