import type { ReactNode } from 'react';
import calm from '@/assets/brand/character/mood/calm.svg';
// Inlined, because a browser couldn't fetch the picture without a network.
import worried from '@/assets/brand/character/mood/worried.svg?inline';
import { useAutoRetry } from './use_auto_retry';

/** Placeholders in the shape of what is loading: the number of grey bars in each row, and the number of rows. */
const shapes = {
  /** A list: a picture and three lines each. */
  rows: { bones: 4, repeated: 3 },
  /** The same, each on a white card. */
  cards: { bones: 4, repeated: 5 },
  /** One thing with its picture, name and description. */
  detail: { bones: 5, repeated: 1 },
  /** A list of residents or chats: a face and two lines each. */
  people: { bones: 3, repeated: 6 },
  /** Labels with their answers, on a white card. */
  form: { bones: 2, repeated: 6 },
  /** A few words each. */
  words: { bones: 1, repeated: 10 },
};

interface LoadingProps {
  shape?: keyof typeof shapes;
  rows?: number;
}

/** Grey placeholders while something loads. For other shapes, use the CSS class "bone". */
export const LoadingState = ({ shape = 'rows', rows = shapes[shape].repeated }: LoadingProps) => (
  <div role="progressbar" aria-label="加载中">
    {Array.from({ length: rows }, (_, row) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: the rows are all alike
      <div key={row} className={`bones of-${shape}`}>
        {Array.from({ length: shapes[shape].bones }, (_, bone) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: as above
          <i key={bone} className="bone" />
        ))}
      </div>
    ))}
  </div>
);

interface EmptyProps {
  /** One line, such as "暂无消息". */
  text: string;
  /** A button for what the resident can do next. */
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
  /** Why, such as `noticeText(error)`. */
  reason?: string;
  retryText?: string;
  onRetry: () => void;
  /** Adds the button 返回, for pages without another way back. */
  onLeave?: () => void;
}

/** Replaces the usual texts when a list or record can't be loaded. */
export type ErrorTexts = Pick<ErrorProps, 'title' | 'retryText'>;

export const ErrorState = ({
  title = '加载失败',
  reason = '网络不太顺畅',
  retryText = '重试',
  onRetry,
  onLeave,
}: ErrorProps) => {
  useAutoRetry(true, onRetry);
  return (
    <div className="state" role="alert">
      <img src={worried} alt="" />
      <b>{title}</b>
      {reason}
      <button type="button" className="btn low" onClick={onRetry}>
        {retryText}
      </button>
      {onLeave && (
        <button type="button" className="btn low quiet" onClick={() => onLeave()}>
          返回
        </button>
      )}
    </div>
  );
};
