interface Pull {
  /** Whether a touch that starts here may pull. */
  accepts(touch: Touch): boolean;
  /** Called at the first movement in the right direction; returns whether to follow it. */
  start(target: Element): boolean;
  /** Called with the distance from the start of the touch in pixels, never negative. */
  move(distance: number): void;
  /** `flick`: 1 when released in a quick movement forwards, -1 in one backwards, otherwise 0. */
  end(distance: number, flick: number): void;
}

/** The last part of a movement, in milliseconds, which decides whether it is a flick. */
const moment = 80;

/**
 * Follows a finger that pulls something to the right (x) or down (y). Returns a function that stops listening.
 * It needs touch events: only `preventDefault` on the first `touchmove` keeps a list under the finger from scrolling.
 */
export function onPull(area: HTMLElement, axis: 'x' | 'y', pull: Pull): () => void {
  let from: { x: number; y: number; target: Element } | undefined;
  let isPulling = false;
  let distance = 0;
  let trail: { distance: number; at: number }[] = [];
  /** The position of the finger `moment` milliseconds ago. */
  const before = (now: number) => {
    while (trail[1] && now - trail[1].at > moment) trail.shift();
    return trail[0] ?? { distance, at: now };
  };

  const down = (event: TouchEvent) => {
    // Ignores a second finger. If the first one's element has been removed, its `touchend` never arrives here, so this
    // touch starts over.
    if (isPulling && from?.target.isConnected) return;
    isPulling = false;
    const touch = event.touches[0];
    const takes = touch && event.touches.length === 1 && pull.accepts(touch);
    from = takes ? { x: touch.clientX, y: touch.clientY, target: event.target as Element } : undefined;
    trail = [{ distance: 0, at: event.timeStamp }];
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
    before(event.timeStamp);
    trail.push({ distance, at: event.timeStamp });
    pull.move(distance);
  };

  const up = (event: TouchEvent) => {
    if (!from || !isPulling) return;
    const last = before(event.timeStamp);
    // While a finger rests there are no events, so `last` can be much older than `moment`.
    const time = Math.min(moment, Math.max(1, event.timeStamp - last.at));
    const speed = (distance - last.distance) / time;
    const flick = Math.abs(speed) > 0.3 ? Math.sign(speed) : 0;
    from = undefined;
    isPulling = false;
    pull.end(event.type === 'touchend' ? distance : 0, flick);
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
