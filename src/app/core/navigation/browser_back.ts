import { reaction } from 'mobx';
import { isNative } from '@/platform/native';
import { nav } from './navigator';

/**
 * Browsers only report "back" by leaving a history entry, so one spare entry always lies ahead of us.
 * The address shows the route's name and never its arguments.
 */
export async function followBack() {
  if (isNative()) {
    const { App } = await import('@capacitor/app');
    App.addListener('backButton', () => nav.back());
    return;
  }
  const address = () => `#${nav.current}`;
  history.pushState(null, '', address());
  addEventListener('popstate', () => {
    history.pushState(null, '', address());
    nav.back();
  });
  reaction(
    () => nav.current,
    () => history.replaceState(null, '', address()),
  );
}
