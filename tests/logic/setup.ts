import { configure } from 'mobx';
import { afterEach, beforeEach } from 'vitest';
import { setClock } from '@/platform/clock';
import { setHttpTransport } from '@/platform/http_transport';

configure({ enforceActions: 'never' });

// Node has no idle callbacks. This one runs at once, so pages are preloaded without a delay.
globalThis.requestIdleCallback = (run) => {
  queueMicrotask(() => run({ didTimeout: false, timeRemaining: () => 50 }));
  return 0;
};

/** The part of `localStorage` that the app uses. As in browsers, stored values are properties of the object. */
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

// A test that leaves a dialog unanswered times out without naming it, so the open dialog is printed here.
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
    /** Pages that only exist in tests. */
    [name: `/test/${string}`]: { args?: unknown; result?: unknown };
  }
}
