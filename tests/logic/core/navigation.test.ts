import { beforeEach, expect, test, vi } from 'vitest';
import { type Controller, type Entry, page } from '@/app/core/navigation/entry';
import { type NavigationEvent, nav } from '@/app/core/navigation/navigator';
import { time } from '../time.ts';

const calls: string[] = [];

class Profile implements Controller {
  constructor(readonly entry: Entry) {}
  onInit() {
    calls.push(`init ${this.entry.name}`);
  }
  onClose() {
    calls.push(`close ${this.entry.name}`);
  }
}

const View = () => null;
const withProfile = async () => ({ default: page(View, (entry) => entry.put(Profile)) });

beforeEach(async () => {
  nav.stack = [];
  nav.setRoutes({
    '/home': async () => ({ default: page(View) }),
    '/profile': withProfile,
    '/profile/name': withProfile,
    '/user': withProfile,
    '/gone': async () => ({
      default: page(View, (entry) => {
        entry.put(Profile);
        entry.close();
      }),
    }),
    '/broken': async () => ({
      default: page(View, (entry) => {
        entry.put(Profile);
        throw new Error('no such product');
      }),
    }),
  });
  await nav.preload();
  nav.push('/home');
  calls.length = 0;
});

test('a page hands its result to its opener; a replaced or cleared one hands over nothing', async () => {
  const picked = nav.push('/profile');
  nav.pop('teal');
  expect(await picked).toBe('teal');

  const replaced = nav.push('/profile');
  nav.replace('/user');
  expect(await replaced).toBeUndefined();

  const cleared = nav.push('/profile');
  nav.reset('/home');
  expect(await cleared).toBeUndefined();
  expect(nav.pages.map((entry) => entry.name)).toEqual(['/home']);
});

test('a sub-page shares the controller of the page underneath, two pages of one route do not', () => {
  nav.push('/profile');
  const profile = nav.page?.find(Profile);
  nav.push('/profile/name');
  expect(nav.page?.find(Profile)).toBe(profile);
  nav.pop();
  expect(calls).toEqual(['init /profile']);
  nav.pop();
  expect(calls).toEqual(['init /profile', 'close /profile']);

  nav.push('/user', 1);
  const first = nav.page?.find(Profile);
  nav.push('/user', 2);
  expect(nav.page?.find(Profile)).not.toBe(first);
});

test('a page that takes the place of another gets controllers of its own, not the closing ones', () => {
  for (const open of [nav.replace.bind(nav), nav.reset.bind(nav)]) {
    nav.push('/profile');
    const closing = nav.page?.find(Profile);
    open('/profile/name');
    expect(nav.page?.find(Profile)).not.toBe(closing);
  }
});

test('a page that is left before it has come in takes the one it replaced along', () => {
  nav.push('/profile');
  nav.replace('/user');
  nav.pop();
  expect(nav.stack.map(({ phase }) => phase)).not.toContain('replaced');
});

test('a controller closes its own page, also when another lies on top', () => {
  nav.push('/profile');
  const profile = nav.page as Entry;
  nav.push('/user');
  profile.close();
  expect(nav.pages.map((entry) => entry.name)).toEqual(['/home', '/user']);
});

test('a page that closes itself before it is shown leaves everything as it was', async () => {
  expect(await nav.replace('/gone')).toBeUndefined();
  expect(nav.stack.map((item) => (item as Entry).name)).toEqual(['/home']);
  expect(calls).toEqual(['init /gone', 'close /gone']);
});

test('back closes the top-most thing, asks who wants to be asked, and leaves the last page', async () => {
  nav.push('/profile');
  const sheet = nav.sheet(() => null);
  await nav.back();
  expect(await sheet).toBeUndefined();
  expect(nav.current).toBe('/profile');

  (nav.page as Entry).onBack = () => false;
  await nav.back();
  expect(nav.current).toBe('/profile');
  // A page may ask the resident; back then takes the question away, not the page.
  (nav.page as Entry).onBack = async () => (await nav.dialog<boolean>(() => null)) ?? false;
  const asked = nav.back();
  await nav.back();
  await asked;
  expect([nav.current, nav.top]).toEqual(['/profile', nav.page]);
  (nav.page as Entry).onBack = async () => true;
  await nav.back();
  await nav.back();
  expect(nav.current).toBe('/home');

  nav.dialog(() => null, { dismissible: false });
  await nav.back();
  expect(nav.top).not.toBe(nav.page);
});

test('a page that can not be opened leaves nothing running', async () => {
  const opened = await nav.push('/broken');
  expect([opened, nav.current]).toEqual([undefined, '/home']);
  expect(calls).toEqual(['init /broken', 'close /broken']);
});

test('a page without which there is no way on leaves its place to a failure when its code does not come', async () => {
  time.stop();
  nav.setRoutes({ '/tabs': () => Promise.reject(new Error('offline')) });
  nav.reset('/tabs');
  await time.advance(1000);
  expect(nav.pages.map((entry) => entry.name)).toEqual(['']);
});

test('code that does not come at once is asked for again before anybody hears of it', async () => {
  time.stop();
  const fetch = vi.fn(withProfile).mockRejectedValueOnce(new Error('offline'));
  nav.setRoutes({ '/tabs': fetch });
  nav.reset('/tabs');
  await time.advance(1000);
  expect(nav.pages.map((entry) => entry.name)).toEqual(['/tabs']);
});

test('a double tap opens a page once, even while its code is still on the way', async () => {
  let arrive = () => {};
  nav.setRoutes({
    '/home': withProfile,
    '/slow': () =>
      new Promise((resolve) => {
        arrive = () => resolve({ default: page(View) });
      }),
  });
  nav.push('/slow', 'first');
  nav.push('/slow', 'second');
  nav.push('/home');
  arrive();
  await expect.poll(() => nav.pages.map((entry) => entry.name)).toEqual(['/home', '/slow', '/home']);
  expect(nav.pages[1]?.args).toBe('first');
});

test('observers hear of pages with their arguments, not of dialogs', () => {
  const events: NavigationEvent[] = [];
  const observe = (event: NavigationEvent) => events.push(event);
  nav.observers.add(observe);
  nav.push('/profile?id=17&next=/shop?id=2', { from: 'test' });
  nav.dialog(() => null);
  nav.pop();
  nav.replace('/user');
  nav.pop();
  nav.observers.delete(observe);
  expect(events.map(({ kind, page, other }) => [kind, page.name, other?.name])).toEqual([
    ['push', '/profile', '/home'],
    ['replace', '/user', '/profile'],
    ['pop', '/user', '/home'],
  ]);
  expect(events[0]?.page).toMatchObject({ params: { id: '17', next: '/shop?id=2' }, args: { from: 'test' } });
});
