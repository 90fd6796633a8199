import { reaction } from 'mobx';
import { afterPaint } from '@/platform/clock';
import { isNative } from '@/platform/native';
import { nav } from './navigator';

/**
 * Browsers only report "back" by leaving a history entry, and soon leave the site when a page lays down new ones without
 * a tap. So everything that opens brings its entry along, numbered to tell back from forward; a spare one lies at the
 * bottom. The address shows the route's name and never its arguments.
 */
export async function followBack() {
  if (isNative()) {
    const { App } = await import('@capacitor/app');
    // On the last page residents expect to leave, and to find the app as it was when they return.
    App.addListener('backButton', async () => (await nav.back()) && App.minimizeApp());
    return;
  }
  let depth = Number(history.state);
  const address = () => `#${nav.current}`;
  const label = () => history.replaceState(depth, '', address());
  const addEntry = () => history.pushState(++depth, '', address());
  addEntry();
  // Laying down an entry takes a while, and residents wait for the page, not for its address.
  const later = { scheduler: (run: () => void) => void afterPaint(run) };
  reaction(
    () => nav.stack.filter((item) => item.isOpen).length,
    (open, before) => open > before && addEntry(),
    later,
  );
  reaction(address, label, later);
  addEventListener('popstate', ({ state }) => {
    const isBack = Number(state) < depth;
    depth = Number(state);
    if (depth === 0) addEntry();
    if (isBack) nav.back();
    label();
  });
}
