import { useEffect, useEffectEvent } from 'react';
import { lastTapped } from '@/app/core/navigation/forgiving_taps';
import { useEntry } from '@/app/core/navigation/use_controller';
import { focusAfterClosing } from '@/app/core/navigation/use_focus';

/** While something lies open within a page, going back closes that instead of the page. */
export function useBack(isOpen: boolean, close: () => void) {
  const entry = useEntry();
  const goBack = useEffectEvent(close);
  useEffect(() => {
    if (!isOpen) return;
    const opener = lastTapped();
    const before = entry.onBack;
    entry.onBack = () => {
      goBack();
      return false;
    };
    return () => {
      entry.onBack = before;
      focusAfterClosing(entry, opener);
    };
  }, [entry, isOpen]);
}
