import { onForegroundChange } from '@/platform/app_lifecycle';
import { type NavigationEvent, nav } from './navigator';
import type { StackItem } from './stack_item';

/**
 * Runs each time the resident is back at the page: after another above it was closed, however many there were, and when
 * they return to the app. It ends with the page; what comes and goes within one calls what this answers.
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
