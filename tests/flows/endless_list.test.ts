import type { Locator } from 'playwright-core';
import { expect, test } from 'vitest';
import { xiaoman } from '../residents.ts';
import { expectMessage, openApp, openPage, returnToApp, withBrowser } from './app.ts';
import { pullDown } from './fingers.ts';

withBrowser();

async function openList() {
  const { page } = await openApp({ as: xiaoman, at: '/kit' });
  const section = page.locator('section').filter({ has: page.getByRole('heading', { name: '分页列表' }) });
  const cards = section.getByRole('article');
  await cards.first().waitFor();
  /** Scrolls to the end of the cards loaded so far. */
  const scrollDown = () =>
    cards.first().evaluate((card) => {
      let box = card.parentElement;
      while (box && getComputedStyle(box).overflowY !== 'auto') box = box.parentElement;
      box?.scrollTo({ top: box.scrollHeight });
    });
  return { page, section, cards, scrollDown };
}

test('the loaded cards stay when loading or refreshing fails, and 加载失败 loads the page again', async () => {
  const { page, section, cards, scrollDown } = await openList();
  await section.getByRole('checkbox').check();
  await scrollDown();
  await section.getByText('加载失败').waitFor();
  const shown = await cards.count();
  expect(shown).toBeGreaterThan(4);

  await section.getByRole('checkbox').uncheck();
  await section.getByText('加载失败').tap();
  await section.getByText('加载失败').waitFor({ state: 'detached' });
  await expect.poll(() => cards.count()).toBeGreaterThan(shown);

  await section.getByText('全部载入').tap();
  await expectMessage(page, '2000 张');
  await scrollDown();
  await section.getByText('没有更多了').waitFor();
  expect(await cards.count()).toBeLessThan(100);

  await section.getByText('重新加载').tap();
  await section.getByText('楼下新开的小火锅').first().waitFor();
  await section.getByRole('checkbox').check();
  const box = await cards.first().boundingBox();
  await pullDown(page, (box?.x ?? 0) + 40, (box?.y ?? 0) + 40);
  await expectMessage(page, '网络连接失败');
  await cards.first().waitFor();
});

test('a list in a hidden tab loads nothing, and looks the same when it is shown again', async () => {
  const { page, section, cards } = await openList();
  const tab = await section.elementHandle();
  const height = () =>
    cards.first().evaluate((card) => card.closest<HTMLElement>('[data-refreshing]')?.scrollHeight);
  const before = (await height()) ?? 0;
  await tab?.evaluate((section) => section.setAttribute('style', 'display: none'));
  // Long enough to notice a request: each page of this list takes 300 ms.
  await page.waitForTimeout(1500);
  await tab?.evaluate((section) => section.removeAttribute('style'));
  await page.waitForTimeout(100);
  // Cards may still change by some pixels, but another page would double the height.
  expect(Math.abs(((await height()) ?? 0) - before)).toBeLessThan(before / 4);
});

test('the visible cards stay in place when content is added above them or the list is hidden', async () => {
  const { page, section, scrollDown } = await openList();
  // With two columns, a card added above would move one of them.
  await section.getByText('单列').tap();
  await section.getByText('全部载入').tap();
  await expectMessage(page, '2000 张');
  await scrollDown();
  await section.getByText('没有更多了').waitFor();
  const scroller = section.locator('[data-refreshing]').locator('..');
  const settled = () =>
    scroller.evaluate(async (box) => {
      for (let still = 0, last = ''; still < 20; ) {
        await new Promise(requestAnimationFrame);
        const now = `${box.scrollTop} ${box.scrollHeight}`;
        still = now === last ? still + 1 : 0;
        last = now;
      }
    });
  const readPlace = async () => {
    await settled();
    return scroller.evaluate((box) => {
      const top = box.getBoundingClientRect().top;
      const places = [...box.querySelectorAll('article')].map(
        (card) => card.getBoundingClientRect().top - top,
      );
      return Math.min(...places.filter((place) => place >= 0));
    });
  };
  // Cards aren't placed on whole pixels, and browsers round scroll positions.
  const expectPlace = async (place: number) => expect(Math.abs((await readPlace()) - place)).toBeLessThan(2);
  // Scrolls up again, to cards whose height hasn't been measured yet.
  for (let i = 0; i < 8; i++) await scroller.evaluate((box) => box.scrollBy(0, -200));
  const before = await readPlace();

  await scroller.evaluate((box) => {
    const header = document.createElement('header');
    header.style.height = '300px';
    box.firstElementChild?.prepend(header);
  });
  await expectPlace(before);

  await section.getByText('添一张').tap();
  await expectPlace(before);

  await scroller.evaluate((box) => box.style.setProperty('display', 'none'));
  await section.getByText('添一张').tap();
  await settled();
  await scroller.evaluate((box) => box.style.removeProperty('display'));
  await expectPlace(before);

  // Measuring cards while scrolling up doesn't move the visible ones.
  await scroller.evaluate((box) => box.scrollBy(0, -2500));
  const above = await readPlace();
  await settled();
  await expectPlace(above);
});

test('pictures load before they are scrolled into view, and nothing moves out of sight', async () => {
  const { page, screen } = await openApp({ as: xiaoman, at: '/imgt/list', reducedMotion: 'no-preference' });
  const countBelow = (box: Locator) =>
    box.locator('img').evaluateAll((all: HTMLImageElement[]) => {
      const isBelow = (picture: Element) => picture.getBoundingClientRect().top > innerHeight;
      return all.filter((picture) => picture.naturalWidth > 0 && isBelow(picture)).length;
    });
  await expect.poll(() => countBelow(screen('/imgt/list'))).toBeGreaterThan(0);
  const moving = () =>
    page.evaluate(() =>
      document
        .getAnimations()
        .filter(({ effect, playbackRate }) => playbackRate && effect?.getTiming().iterations === Infinity)
        .map(({ effect }) => (effect as KeyframeEffect).target?.className),
    );
  await expect.poll(moving).toEqual([]);

  // So low that the friends in the sheet have to be scrolled.
  await page.setViewportSize({ width: 375, height: 320 });
  await openPage(page, '/kit');
  await screen('/kit').getByRole('button', { name: '选择朋友' }).tap();
  await expect.poll(() => countBelow(page.getByRole('dialog'))).toBeGreaterThan(0);
});

test('small pictures, too, show that they are loading', async () => {
  const { page, screen } = await openApp({ as: xiaoman, reducedMotion: 'no-preference' });
  await page.route('**/files/**', () => {});
  await openPage(page, '/charity/org/list');
  const sign = screen('/charity/org/list').locator('[data-state="loading"] > i').first();
  // In milliseconds. It would stay near 0 if the animation started again and again.
  const progress = () =>
    sign.evaluate((sign) => Number(sign.getAnimations({ subtree: true })[0]?.currentTime));
  await expect.poll(progress).toBeGreaterThan(500);
});

test('lists and pictures that failed to load are loaded once the network or the server is back', async () => {
  const { page, screen, standIn } = await openApp({ as: xiaoman });
  await screen('/main/tab').waitFor();
  const list = screen('/secondh/home');
  const pictures = list.locator('[data-state="shown"]');
  const open = () => openPage(page, '/secondh/home');
  const files = '**/files/**';
  await page.route(files, (request) => request.abort());
  await open();
  await list.getByRole('article').first().waitFor();
  await page.context().setOffline(true);
  await page.unroute(files);
  expect(await pictures.count()).toBe(0);
  await page.context().setOffline(false);
  await pictures.first().waitFor();

  await page.goBack();
  await page.context().setOffline(true);
  await open();
  await list.getByText('加载失败').waitFor();
  await page.context().setOffline(false);
  await list.getByRole('article').first().waitFor();

  // The app can't know when a server works again, so it retries when the resident returns to it.
  await page.goBack();
  standIn.control.next('community/secondHandItem/list2', { status: 502 });
  await open();
  await list.getByText('加载失败').waitFor();
  await returnToApp(page);
  await list.getByRole('article').first().waitFor();
});
