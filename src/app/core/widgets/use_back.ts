import { useEffect, useEffectEvent } from 'react';
import { useEntry } from '@/app/core/navigation/use_controller';

/** While something lies open within a page, going back closes that instead of the page. */
export function useBack(isOpen: boolean, close: () => void) {
  const entry = useEntry();
  const goBack = useEffectEvent(close);
  useEffect(() => {
    if (!isOpen) return;
    const before = entry.onBack;
    entry.onBack = () => {
      goBack();
      return false;
    };
    return () => {
      entry.onBack = before;
    };
  }, [entry, isOpen]);
}
