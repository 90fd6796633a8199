import { useLayoutEffect, useRef, useState } from 'react';
import css from './blind_box_notice.module.css';

const speaker =
  'M13.26 3.299a1.1 1.1 0 0 1 1.74.894v15.612a1.1 1.1 0 0 1-1.74.895l-6.58-4.701H4a2 2 0 0 1-2-2v-4a2 2 0 0 1 2-2h2.68zm4.995 3.561a1 1 0 0 1 1.412-.078A7 7 0 0 1 22 12a7 7 0 0 1-2.333 5.218a1 1 0 0 1-1.334-1.49A5 5 0 0 0 20 11.998c0-1.48-.643-2.81-1.667-3.727a1 1 0 0 1-.078-1.412m-2 2.237a1 1 0 0 1 1.412-.079A4 4 0 0 1 19 11.998a4 4 0 0 1-1.333 2.982a1 1 0 0 1-1.334-1.49a1.996 1.996 0 0 0 0-2.981a1 1 0 0 1-.078-1.412';

/** One line of news. It scrolls in a loop when it is wider than its box. */
export function BlindBoxNotice({ text }: { text: string }) {
  const line = useRef<HTMLSpanElement>(null);
  const [runs, setRuns] = useState(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another text has another width
  useLayoutEffect(() => {
    const box = line.current?.parentElement?.parentElement;
    if (line.current && box) setRuns(line.current.offsetWidth > box.clientWidth);
  }, [text]);
  return (
    <div className={`num ${css.notice}`}>
      <svg viewBox="0 0 24 24" aria-hidden="true">
        <path d={speaker} />
      </svg>
      <div className={css.window}>
        <p data-runs={runs || undefined}>
          <span ref={line}>{text}</span>
          {runs && <span aria-hidden="true">{text}</span>}
        </p>
      </div>
    </div>
  );
}
