import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { Loaded } from '@/app/core/utils/loaded';
import css from './retry_line.module.css';
import { useAutoRetry } from './use_auto_retry';

interface Props {
  hasFailed: boolean;
  isLoading: boolean;
  onRetry: () => void;
}

/** A line with a retry link, for figures that show "--" because they couldn't be loaded. */
export function RetryLine({ hasFailed, isLoading, onRetry }: Props) {
  const [wasAsked, setAsked] = useState(false);
  useAutoRetry(hasFailed, onRetry);
  if (!hasFailed && !(wasAsked && isLoading)) return null;
  const retry = () => {
    setAsked(true);
    onRetry();
  };
  return (
    <button type="button" className={`reach ${css.line}`} disabled={isLoading} onClick={retry}>
      {isLoading ? (
        '加载中...'
      ) : (
        <>
          加载失败，<u>点击重试</u>
        </>
      )}
    </button>
  );
}

/** The same for figures from several `Loaded` values. Retries those that have failed. */
export const PartsRetryLine = observer(function PartsRetryLine({ of }: { of: Loaded<unknown>[] }) {
  const missing = of.filter(({ value }) => value === undefined);
  const failed = missing.filter(({ error }) => error);
  return (
    <RetryLine
      hasFailed={failed.length > 0}
      isLoading={missing.some(({ isLoading }) => isLoading)}
      onRetry={() => {
        for (const part of failed) part.refresh();
      }}
    />
  );
});
