import { useState } from 'react';
import { ErrorState, LoadingState } from '@/app/core/widgets/states';
import { page } from './entry';

function LoadFailure() {
  const [isRetrying, setRetrying] = useState(false);
  const onRetry = () => {
    setRetrying(true);
    // Older WebViews never fetch a module again that has failed once.
    location.reload();
  };
  return (
    <div className="screen" style={{ justifyContent: 'center' }}>
      {isRetrying ? <LoadingState /> : <ErrorState title="页面加载失败" onRetry={onRetry} />}
    </div>
  );
}

/** Stands where a page should be whose code didn't come, when there is nothing to go back to. */
export const loadFailure = page(LoadFailure);
