import { onForegroundChange } from '@/platform/app_lifecycle';
import { type NavigationEvent, nav } from './navigator';
import type { StackItem } from './stack_item';

/**
 * Calls `run` each time the resident comes back to the page: when the last page above it has closed, and when the app
 * returns to the foreground. Stops when the page closes, or earlier with the returned function.
 */
export function onReturn(page: StackItem, run: () => unknown): () => void {
  const told = ({ kind, other }: NavigationEvent) => {
    if (kind === 'pop' && other === page) run();
  };
  nav.observers.add(told);
  const stop = onForegroundChange((isInForeground) => {
    if (isInForeground && nav.page === page) run();
  });
  const end = () => {
    nav.observers.delete(told);
    stop();
  };
  page.result.finally(end);
  return end;
}
