import { reaction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect } from 'react';
import type { Loaded } from '@/app/core/utils/loaded';
import { msgSnackbar } from './msg_snackbar';
import { ErrorState, type ErrorTexts, LoadingState } from './states';

interface Props<T> {
  /** Held by the page's controller; fetched when it is first shown. */
  of: Loaded<T>;
  children: (value: T) => ReactNode;
  /** Grey shapes of what comes. */
  loading?: ReactNode;
  errorTexts?: ErrorTexts;
}

/** What a page shows of a record: the record, grey shapes until it is there, or why it isn't, with 重试. */
export const LoadedView = observer(function LoadedView<T>({
  of,
  children,
  loading = <LoadingState />,
  errorTexts,
}: Props<T>) {
  useEffect(() => {
    // After the effects of the page around it, which may have asked for it anew.
    queueMicrotask(of.open);
    return reaction(
      () => of.value !== undefined && of.error,
      (error) => error && msgSnackbar(error),
    );
  }, [of]);
  if (of.value !== undefined) return children(of.value);
  if (of.error) return <ErrorState {...errorTexts} reason={of.error} onRetry={of.refresh} />;
  return loading;
});
