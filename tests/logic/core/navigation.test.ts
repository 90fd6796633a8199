import { beforeEach, expect, test, vi } from 'vitest';
import { type Controller, type Entry, page } from '@/app/core/navigation/entry';
import { MainTabs } from '@/app/core/navigation/main_tabs';
import { type NavigationEvent, nav } from '@/app/core/navigation/navigator';
import { stopIfLeft } from '@/app/core/navigation/stop_if_left';
import { services } from '@/app/core/services';
import { noticeText } from '@/app/core/utils/failure';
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
    '/test/home': async () => ({ default: page(View) }),
    '/test/profile': withProfile,
    '/test/profile/name': withProfile,
    '/test/user': withProfile,
    '/test/gone': async () => ({
      default: page(View, (entry) => {
        entry.put(Profile);
        entry.close();
      }),
    }),
    '/test/broken': async () => ({
      default: page(View, (entry) => {
        entry.put(Profile);
        throw new Error('no such product');
      }),
    }),
  });
  await nav.preload();
  nav.push('/test/home');
  calls.length = 0;
});

test('push resolves with the result of the page, or with undefined when the page was replaced or cleared', async () => {
  const picked = nav.push('/test/profile');
  nav.pop('teal');
  expect(await picked).toBe('teal');

  const replaced = nav.push('/test/profile');
  nav.page?.replace('/test/user');
  expect(await replaced).toBeUndefined();

  const cleared = nav.push('/test/profile');
  nav.reset('/test/home');
  expect(await cleared).toBeUndefined();
  expect(nav.pages.map((entry) => entry.name)).toEqual(['/test/home']);
});

test('a sub-page shares the controller of the page underneath, two pages of one route do not', () => {
  nav.push('/test/profile');
  const profile = nav.page?.find(Profile);
  nav.push('/test/profile/name');
  const subPage = nav.page;
  expect(subPage?.find(Profile)).toBe(profile);
  nav.pop();
  expect(calls).toEqual(['init /test/profile']);
  nav.pop();
  // It may still be sliding out.
  expect(subPage?.find(Profile)).toBe(profile);
  expect(calls).toEqual(['init /test/profile', 'close /test/profile']);

  nav.push('/test/user', 1);
  const first = nav.page?.find(Profile);
  nav.push('/test/user', 2);
  expect(nav.page?.find(Profile)).not.toBe(first);
});

test('a page that replaces another gets its own controllers, not those of the closing page', () => {
  const next = '/test/profile/name';
  for (const open of [() => nav.page?.replace(next), () => nav.reset(next)]) {
    nav.push('/test/profile');
    const closing = nav.page?.find(Profile);
    open();
    expect(nav.page?.find(Profile)).not.toBe(closing);
  }
});

test('closing a page during its transition also removes the page that it replaced', () => {
  nav.push('/test/profile');
  nav.page?.replace('/test/user');
  nav.pop();
  expect(nav.stack.map(({ phase }) => phase)).not.toContain('replaced');
});

test('a controller closes its own page, also when another lies on top', () => {
  nav.push('/test/profile');
  const profile = nav.page as Entry;
  nav.push('/test/user');
  profile.close();
  expect(nav.pages.map((entry) => entry.name)).toEqual(['/test/home', '/test/user']);
});

test('replacing a covered page keeps the pages above it, and replacing a closed page does nothing', async () => {
  nav.push('/test/profile');
  const form = nav.page as Entry;
  nav.push('/test/user');
  const seen: NavigationEvent[] = [];
  const observe = (event: NavigationEvent) => seen.push(event);
  nav.observers.add(observe);
  form.replace('/test/profile/name');
  nav.observers.delete(observe);
  expect(nav.pages.map((entry) => entry.name)).toEqual(['/test/home', '/test/profile/name', '/test/user']);
  expect(seen).toEqual([]);
  expect(await form.replace('/test/user')).toBeUndefined();
  expect(nav.pages).toHaveLength(3);
});

test('a dialog that opens during a call stays below the call', async () => {
  nav.push('/test/profile');
  nav.push('/test/user');
  const call = nav.page as Entry;
  call.staysOnTop = true;
  const answer = nav.dialog<string>(() => null);
  expect(nav.top).toBe(call);
  call.close();
  nav.pop('yes');
  expect(await answer).toBe('yes');
});

test('a page that closes itself before it is shown leaves everything as it was', async () => {
  expect(await nav.page?.replace('/test/gone')).toBeUndefined();
  expect(nav.stack.map((item) => (item as Entry).name)).toEqual(['/test/home']);
  expect(calls).toEqual(['init /test/gone', 'close /test/gone']);
});

test('back closes the top layer unless its onBack refuses, and never closes the last page', async () => {
  nav.push('/test/profile');
  const sheet = nav.sheet(() => null);
  await nav.back();
  expect(await sheet).toBeUndefined();
  expect(nav.current).toBe('/test/profile');

  (nav.page as Entry).onBack = () => false;
  await nav.back();
  expect(nav.current).toBe('/test/profile');
  // While `onBack` waits for the answer to a dialog, back closes the dialog, not the page.
  (nav.page as Entry).onBack = async () => (await nav.dialog<boolean>(() => null)) ?? false;
  const asked = nav.back();
  await nav.back();
  await asked;
  expect([nav.current, nav.top]).toEqual(['/test/profile', nav.page]);
  (nav.page as Entry).onBack = async () => true;
  await nav.back();
  await nav.back();
  expect(nav.current).toBe('/test/home');

  nav.dialog(() => null, { dismissible: false });
  await nav.back();
  expect(nav.top).not.toBe(nav.page);
});

test('a page that fails to open closes its controllers', async () => {
  const opened = await nav.push('/test/broken');
  expect([opened, nav.current]).toEqual([undefined, '/test/home']);
  expect(calls).toEqual(['init /test/broken', 'close /test/broken']);
});

test('when the code of the only page fails to load, an error page takes its place', async () => {
  time.stop();
  nav.setRoutes({ '/test/tabs': () => Promise.reject(new Error('offline')) });
  nav.reset('/test/tabs');
  await time.advance(1000);
  expect(nav.pages.map((entry) => entry.name)).toEqual(['']);
});

test('page code that fails to load is fetched again before an error is shown', async () => {
  time.stop();
  const fetch = vi.fn(withProfile).mockRejectedValueOnce(new Error('offline'));
  nav.setRoutes({ '/test/tabs': fetch });
  nav.reset('/test/tabs');
  await time.advance(1000);
  expect(nav.pages.map((entry) => entry.name)).toEqual(['/test/tabs']);
});

test('a double tap opens a page once, even while its code is loading', async () => {
  let arrive = () => {};
  nav.setRoutes({
    '/test/home': withProfile,
    '/test/slow': () =>
      new Promise((resolve) => {
        arrive = () => resolve({ default: page(View) });
      }),
  });
  nav.push('/test/slow', 'first');
  nav.push('/test/slow', 'second');
  nav.push('/test/home');
  arrive();
  await expect
    .poll(() => nav.pages.map((entry) => entry.name))
    .toEqual(['/test/home', '/test/slow', '/test/home']);
  expect(nav.pages[1]?.args).toBe('first');
});

test('observers are told about pages and their arguments, but not about dialogs', () => {
  const events: NavigationEvent[] = [];
  const observe = (event: NavigationEvent) => events.push(event);
  nav.observers.add(observe);
  nav.push('/test/profile?id=17&next=/shop?id=2', { from: 'test' });
  nav.dialog(() => null);
  nav.pop();
  nav.page?.replace('/test/user');
  nav.pop();
  nav.push('/test/user');
  nav.push('/test/profile');
  nav.popUntil('/test/home', { atOnce: true });
  nav.observers.delete(observe);
  expect(events.map(({ kind, page, other }) => [kind, page.name, other?.name])).toEqual([
    ['push', '/test/profile', '/test/home'],
    ['replace', '/test/user', '/test/profile'],
    ['pop', '/test/user', '/test/home'],
    ['push', '/test/user', '/test/home'],
    ['push', '/test/profile', '/test/user'],
    ['pop', '/test/profile', '/test/home'],
  ]);
  expect(events[0]?.page).toMatchObject({ params: { id: '17', next: '/shop?id=2' }, args: { from: 'test' } });
});

test.each([
  ['stays', () => {}, ['the answer']],
  ['opens another page', () => nav.push('/test/profile'), []],
  ['opens another tab', () => services.find(MainTabs).changeTab(4), []],
])(
  'stopIfLeft goes on only when the resident stays on the page: the resident %s',
  async (_, move, opened) => {
    services.put(MainTabs, new MainTabs());
    nav.push('/test/home');
    const found: string[] = [];
    const asked = stopIfLeft(Promise.resolve('the answer')).then((answer) => found.push(answer));
    move();
    await asked.catch((error) => expect(noticeText(error)).toBe(''));
    expect(found).toEqual(opened);
  },
);
