import type { ReactNode } from 'react';
import { type Length, length } from './length';
import css from './progress_ring.module.css';

interface Props {
  /** From 0 to 1. */
  part: number;
  size: Length;
  color?: string;
  /** Shown in the middle. Screen readers only read this, so it should contain the value. */
  children?: ReactNode;
}

export const ProgressRing = ({ part, size, color = 'var(--teal)', children }: Props) => {
  const share = Math.max(0, Math.min(1, part)) * 100;
  return (
    <div className={css.ring} style={{ width: length(size), height: length(size), color }}>
      <svg viewBox="0 0 100 100" aria-hidden="true">
        <circle cx="50" cy="50" r="45" />
        {/* A dash of length 0 would still show its round ends as a dot. */}
        {share > 0 && <circle cx="50" cy="50" r="45" pathLength="100" strokeDasharray={`${share} 200`} />}
      </svg>
      <span>{children}</span>
    </div>
  );
};
