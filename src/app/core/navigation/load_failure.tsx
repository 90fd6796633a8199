import { useState } from 'react';
import { ErrorState, LoadingState } from '@/app/core/widgets/states';
import { page } from './entry';
import { useEntry } from './use_controller';

function LoadFailure() {
  const retry = useEntry().arg('retry') as () => void;
  const [isRetrying, setRetrying] = useState(false);
  const onRetry = () => {
    setRetrying(true);
    retry();
  };
  return (
    <div className="screen" style={{ justifyContent: 'center' }}>
      {isRetrying ? <LoadingState /> : <ErrorState title="页面加载失败" onRetry={onRetry} />}
    </div>
  );
}

/** Stands where a page should be whose code didn't come, when there is nothing to go back to. */
export const loadFailure = page(LoadFailure);
