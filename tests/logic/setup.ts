import { configure } from 'mobx';
import { afterEach, beforeEach } from 'vitest';
import { setClock } from '@/platform/clock';
import { setHttpTransport } from '@/platform/http_transport';

configure({ enforceActions: 'never' });

// Nothing else to do here, so pages are fetched ahead at once.
globalThis.requestIdleCallback = (run) => {
  queueMicrotask(() => run({ didTimeout: false, timeRemaining: () => 50 }));
  return 0;
};

/** The browser's store of small values, as far as the app uses it: they are the properties of the object. */
class Values {
  [key: string]: unknown;
  getItem(key: string) {
    return this[key] ?? null;
  }
  setItem(key: string, value: string) {
    this[key] = value;
  }
  removeItem(key: string) {
    delete this[key];
  }
  clear() {
    for (const key of Object.keys(this)) delete this[key];
  }
}
Object.defineProperty(globalThis, 'localStorage', { configurable: true, value: new Values() });

// Who waits for an answer that nobody gives runs out of time, without a word about the question.
afterEach(async ({ task }) => {
  if (task.result?.state !== 'fail') return;
  const { nav, Overlay } = await import('@/app/core/navigation/navigator');
  if (!(nav.top instanceof Overlay)) return;
  const { renderToStaticMarkup } = await import('react-dom/server');
  const asked = renderToStaticMarkup(nav.top.content(() => {})).replace(/(<[^>]*>)+/g, ' ');
  console.error(`A ${nav.top.kind} still waits for its answer:${asked}`);
});

beforeEach(() => localStorage.clear());
afterEach(() => {
  setClock();
  setHttpTransport();
});

declare global {
  interface PageTypes {
    /** Pages that tests invent. */
    [name: `/test/${string}`]: { args?: unknown; result?: unknown };
  }
}
