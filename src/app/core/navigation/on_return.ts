import { type NavigationEvent, nav } from './navigator';
import type { StackItem } from './stack_item';

/**
 * Runs each time the page is on top again after another was closed, however many lay above it. It ends with the page;
 * what comes and goes within one calls what this answers.
 */
export function onReturn(page: StackItem, run: () => unknown): () => void {
  const told = ({ kind, other }: NavigationEvent) => {
    if (kind === 'pop' && other === page) run();
  };
  const end = () => nav.observers.delete(told);
  nav.observers.add(told);
  page.result.finally(end);
  return end;
}
