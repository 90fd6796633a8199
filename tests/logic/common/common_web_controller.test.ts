import { expect, test, vi } from 'vitest';
import { CommonWebController } from '@/app/modules/common/web/controllers/common_web_controller';
import { MerchantWebSession } from '@/app/modules/main_tab/merchant_web_session';
import { type WebPageEvents, webHost } from '@/platform/web_host';
import { entryOf } from '../entry_of.ts';
import { time } from '../time.ts';

/** Opens a list, then one of its pages. Going back loads the list, which redirects to `next`. */
function openPage(next: string[], more = {}) {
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
    return { load: () => {}, cover: () => {}, goBack, run: goBack } as never;
  });
  const entry = entryOf({ url: 'https://site.test/list', ...more });
  new CommonWebController(entry).open({} as HTMLElement);
  go('page');
  return { go, mayClose: () => entry.onBack?.() };
}

test('going back twice closes the web view when the previous page redirects forward again', async () => {
  const { mayClose } = openPage(['page']);
  expect([await mayClose(), await mayClose()]).toEqual([false, true]);
});

test('going back leads to the list again after the page was reopened and read for a minute', async () => {
  const { go, mayClose } = openPage([]);
  await mayClose();
  go('page');
  await time.advance(60_000);
  expect(await mayClose()).toBe(false);
});

test("going back in the merchants' shop twice within seconds doesn't close it while it has an earlier page", async () => {
  vi.spyOn(MerchantWebSession, 'baseUrl', 'get').mockReturnValue('https://site.test/');
  const { go, mayClose } = openPage([], { enableMediaPermissionBridge: true });
  await mayClose();
  go('page');
  expect(await mayClose()).toBe(false);
});
