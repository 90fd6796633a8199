import { vi } from 'vitest';
import { nav } from '@/app/core/navigation/navigator';
import * as toasts from '@/app/core/widgets/toast';

/** Records the pages that the app opens and the toasts that it shows from now on. */
export function recordPagesAndToasts() {
  const pages: [string, unknown][] = [];
  const said: string[] = [];
  const open = async (name: string, args: unknown) => void pages.push([name, args]);
  vi.spyOn(nav, 'push').mockImplementation(open as never);
  vi.spyOn(toasts, 'toast').mockImplementation((text) => void said.push(text));
  return { pages, said };
}
