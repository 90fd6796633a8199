import { expect, test } from 'vitest';
import { openApp, said, withBrowser } from './app.ts';
import { pullDown } from './fingers.ts';

withBrowser();

async function openList() {
  const { page } = await openApp({ as: '13800138000', at: '/kit' });
  const section = page.locator('section').filter({ has: page.getByRole('heading', { name: '分页列表' }) });
  const cards = section.getByRole('article');
  await cards.first().waitFor();
  /** As far down as the list reaches now. */
  const scrollDown = () =>
    cards.first().evaluate((card) => {
      let box = card.parentElement;
      while (box && getComputedStyle(box).overflowY !== 'auto') box = box.parentElement;
      box?.scrollTo({ top: box.scrollHeight });
    });
  return { page, section, cards, scrollDown };
}

test('a failed page keeps the cards, can be asked for again, and a pull starts over', async () => {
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
  await said(page, '2000 张');
  await scrollDown();
  await section.getByText('没有更多了').waitFor();
  expect(await cards.count()).toBeLessThan(100);

  await section.getByText('重新加载').tap();
  await section.getByText('楼下新开的小火锅').first().waitFor();
  await section.getByRole('checkbox').check();
  const box = await cards.first().boundingBox();
  await pullDown(page, (box?.x ?? 0) + 40, (box?.y ?? 0) + 40);
  await said(page, '网络连接失败');
  await cards.first().waitFor();
});

test('a list in a hidden tab asks for nothing, and is as it was when it is shown again', async () => {
  const { page, section, cards } = await openList();
  const tab = await section.elementHandle();
  const height = () =>
    cards.first().evaluate((card) => card.closest<HTMLElement>('[data-refreshing]')?.scrollHeight);
  const before = (await height()) ?? 0;
  await tab?.evaluate((section) => section.setAttribute('style', 'display: none'));
  // A page of this list takes 300 ms.
  await page.waitForTimeout(1500);
  await tab?.evaluate((section) => section.removeAttribute('style'));
  await page.waitForTimeout(100);
  // Cards may still settle by some pixels; another page would double it.
  expect(Math.abs(((await height()) ?? 0) - before)).toBeLessThan(before / 4);
});

test('what a resident reads stays in place when something grows or comes above it, or the list was hidden', async () => {
  const { page, section, scrollDown } = await openList();
  // In two columns, what comes above moves one of them.
  await section.getByText('单列').tap();
  await section.getByText('全部载入').tap();
  await said(page, '2000 张');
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
  // Places are no whole pixels, and browsers round what is scrolled.
  const expectPlace = async (place: number) => expect(Math.abs((await readPlace()) - place)).toBeLessThan(2);
  // Up again, to cards that nobody has measured yet.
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

  // A card may be measured on the way up without pushing the others around.
  await scroller.evaluate((box) => box.scrollBy(0, -2500));
  const above = await readPlace();
  await settled();
  await expectPlace(above);
});

test('what a lost connection or a server kept away comes by itself once it is back', async () => {
  const { page, screen, standIn } = await openApp({ as: '13800138000' });
  await screen('/main/tab').waitFor();
  const list = screen('/secondh/home');
  const pictures = list.locator('[data-state="shown"]');
  const open = () => page.evaluate("void nav.push('/secondh/home')");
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

  // Nobody tells that a server is up again: whoever returns to the app finds out.
  await page.goBack();
  standIn.control.next('community/secondHandItem/list2', { status: 502 });
  await open();
  await list.getByText('加载失败').waitFor();
  await page.evaluate("document.dispatchEvent(new Event('visibilitychange'))");
  await list.getByRole('article').first().waitFor();
});
