import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { animate } from '@/app/core/navigation/transitions';
import css from './smooth_height.module.css';

interface Props {
  /** Watching costs time; a box whose content won't change can do without. */
  isWatched: boolean;
  children: ReactNode;
}

/** A box whose height follows its content with an animation. */
export function SmoothHeight({ isWatched, children }: Props) {
  const box = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    if (!isWatched || !box.current || !content.current) return;
    let last = 0;
    let moving = 0;
    const observer = new ResizeObserver(async ([entry]) => {
      const height = entry?.borderBoxSize[0]?.blockSize ?? 0;
      const from = moving ? box.current?.offsetHeight : last;
      last = height;
      if (!from) return;
      moving++;
      const frames = [from, height].map((px) => ({ height: `${px}px`, overflowY: 'clip' }));
      const motion = await animate(box.current, frames, 240);
      motion?.cancel();
      moving--;
    });
    observer.observe(content.current);
    return () => observer.disconnect();
  }, [isWatched]);
  return (
    <div ref={box} className={css.box}>
      <div ref={content}>{children}</div>
    </div>
  );
}
