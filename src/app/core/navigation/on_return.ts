import { type NavigationEvent, nav } from './navigator';
import type { StackItem } from './stack_item';

/** Runs each time the page is on top again after another was closed, however many lay above it. Answers what ends that. */
export function onReturn(page: StackItem, run: () => unknown): () => void {
  const told = ({ kind, other }: NavigationEvent) => {
    if (kind === 'pop' && other === page) run();
  };
  nav.observers.add(told);
  return () => nav.observers.delete(told);
}
