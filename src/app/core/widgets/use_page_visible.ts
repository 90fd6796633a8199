import { useSyncExternalStore } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { useEntry } from '@/app/core/navigation/use_controller';
import { isInForeground, onForegroundChange } from '@/platform/app_lifecycle';

/** Whether the page is visible, with neither another page nor another app over it. Must be called in an `observer`. */
export function usePageVisible(): boolean {
  const entry = useEntry();
  const isInFront = useSyncExternalStore(onForegroundChange, isInForeground);
  return isInFront && nav.page === entry;
}
