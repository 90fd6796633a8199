import { useSyncExternalStore } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { useEntry } from '@/app/core/navigation/use_controller';
import { isInForeground, onForegroundChange } from '@/platform/app_lifecycle';

/** Whether the page can be seen: neither another page nor another app covers it. For what `observer` draws. */
export function useWatched(): boolean {
  const entry = useEntry();
  const isInFront = useSyncExternalStore(onForegroundChange, isInForeground);
  return isInFront && nav.page === entry;
}
