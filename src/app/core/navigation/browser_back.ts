import { reaction } from 'mobx';
import { afterPaint } from '@/platform/clock';
import { isNative } from '@/platform/native';
import { nav } from './navigator';

/**
 * Makes the phone's back key and the browser's back button go back in the app.
 * Browsers only report "back" by leaving a history entry, and skip entries that a page adds without a tap. So every
 * page, dialog and sheet adds an entry when it opens, numbered to tell back from forward. A spare entry at the bottom
 * keeps "back" on the last page from leaving the site. The address shows the route's name, never its arguments.
 */
export async function handleBackButton() {
  if (isNative()) {
    const { App } = await import('@capacitor/app');
    // Going back on the last page leaves the app. It is minimised, not ended, so that residents find it as it was.
    App.addListener('backButton', async () => (await nav.back()) && App.minimizeApp());
    return;
  }
  let depth = Number(history.state);
  const address = () => `#${nav.current}`;
  const label = () => history.replaceState(depth, '', address());
  const addEntry = () => history.pushState(++depth, '', address());
  addEntry();
  // Adding a history entry is slow, so it waits until the new page has been painted.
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
