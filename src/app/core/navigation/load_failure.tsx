import { useState } from 'react';
import { ErrorState, LoadingState } from '@/app/core/widgets/states';
import { page } from './entry';

function LoadFailure() {
  const [isRetrying, setRetrying] = useState(false);
  const onRetry = () => {
    setRetrying(true);
    // Older WebViews never load a module again that has failed once, so the whole app reloads.
    location.reload();
  };
  return (
    <div className="screen" style={{ justifyContent: 'center' }}>
      {isRetrying ? <LoadingState /> : <ErrorState title="页面加载失败" onRetry={onRetry} />}
    </div>
  );
}

/** Shown when the code of a page fails to load and there is no page to go back to. */
export const loadFailurePage = page(LoadFailure);
