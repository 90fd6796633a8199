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
  /** Shown until the value has loaded; grey placeholders by default. */
  loading?: ReactNode;
  errorTexts?: ErrorTexts;
  /** Shows no message when a refresh fails, for pages that show the error themselves. */
  silent?: boolean;
}

/** Renders a `Loaded` value with `children`. Shows placeholders until it has loaded, or the error with 重试. */
export const LoadedView = observer(function LoadedView<T>({
  of,
  children,
  loading = <LoadingState />,
  errorTexts,
  silent = false,
}: Props<T>) {
  useEffect(() => {
    // Runs after the effects of the surrounding page. If one of them has already called `refresh`, `open` does nothing.
    queueMicrotask(of.open);
    return reaction(
      () => !silent && of.value !== undefined && of.error,
      (error) => error && msgSnackbar(error),
    );
  }, [of, silent]);
  if (of.value !== undefined) return children(of.value);
  if (of.error) return <ErrorState {...errorTexts} reason={of.error} onRetry={of.refresh} />;
  return loading;
});
