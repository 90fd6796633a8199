import type { ReactNode } from 'react';
import calm from '@/assets/brand/character/mood/calm.svg';
import worried from '@/assets/brand/character/mood/worried.svg';

/** A list that is still on its way: rows of a picture and three lines. Other shapes are drawn with the class "bone". */
export const LoadingState = ({ rows = 3 }: { rows?: number }) => (
  <div role="progressbar" aria-label="加载中">
    {Array.from({ length: rows }, (_, row) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: the rows are all alike
      <div key={row} className="bones">
        <i className="bone" />
        <i className="bone" />
        <i className="bone" />
        <i className="bone" />
      </div>
    ))}
  </div>
);

interface EmptyProps {
  /** One line, such as "暂无消息". */
  text: string;
  /** A button that leads on. */
  children?: ReactNode;
}

export const EmptyState = ({ text, children }: EmptyProps) => (
  <div className="state">
    <img src={calm} alt="" />
    {text}
    {children}
  </div>
);

interface ErrorProps {
  /** What did not work. */
  title?: string;
  /** Why, such as `reasonText(error)`. */
  reason?: string;
  onRetry: () => void;
}

export const ErrorState = ({ title = '加载失败', reason = '网络不太顺畅', onRetry }: ErrorProps) => (
  <div className="state" role="alert">
    <img src={worried} alt="" />
    <b>{title}</b>
    {reason}
    <button type="button" className="btn low" onClick={onRetry}>
      重试
    </button>
  </div>
);
