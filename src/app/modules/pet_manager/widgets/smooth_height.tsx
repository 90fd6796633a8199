import { type PropsWithChildren, useLayoutEffect, useRef } from 'react';
import css from './smooth_height.module.css';

/** A box that takes its time to become as high as its content. */
export function SmoothHeight({ children }: PropsWithChildren) {
  const box = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    if (!box.current || !content.current) return;
    const observer = new ResizeObserver(([entry]) => {
      const height = entry?.borderBoxSize[0]?.blockSize;
      if (box.current && height) box.current.style.height = `${height}px`;
    });
    observer.observe(content.current);
    return () => observer.disconnect();
  }, []);
  return (
    <div ref={box} className={css.box}>
      <div ref={content}>{children}</div>
    </div>
  );
}
