import { expect, test, vi } from 'vitest';
import type { Entry } from '@/app/core/navigation/entry';
import { CommonWebController } from '@/app/modules/common/web/controllers/common_web_controller';
import { type WebPageEvents, webHost } from '@/platform/web_host';
import { time } from '../time.ts';

/** A list and one of its pages, which is in view; a step back leads to the list, and from there to `next`. */
function openPage(next: string[]) {
  time.stop();
  let tell = {} as WebPageEvents;
  const go = (...addresses: string[]) => {
    for (const address of addresses) tell.started(`https://site.test/${address}`);
  };
  vi.spyOn(webHost, 'open').mockImplementation((_, __, events) => {
    tell = events;
    const goBack = async () => {
      go('list', ...next);
      return true;
    };
    return { load: () => {}, cover: () => {}, goBack } as never;
  });
  const args: Record<string, unknown> = { url: 'https://site.test/list' };
  const entry = { arg: (key: string) => args[key], isOpen: true } as unknown as Entry;
  new CommonWebController(entry).open({} as HTMLElement);
  go('page');
  return { go, mayClose: () => entry.onBack?.() };
}

test('a web page to which the one before leads on by itself is left at the second try', async () => {
  const { mayClose } = openPage(['page']);
  expect([await mayClose(), await mayClose()]).toEqual([false, true]);
});

test('whoever went back by accident and has read on comes to the list, not out of the site', async () => {
  const { go, mayClose } = openPage([]);
  await mayClose();
  go('page');
  await time.advance(60_000);
  expect(await mayClose()).toBe(false);
});
