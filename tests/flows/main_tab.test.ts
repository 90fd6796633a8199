/*
 * Checks the main page with its tab bar: what each tab keeps while another one is shown, how
 * failures stay contained, and what runs or loads while nobody is looking. Tabs that have been
 * opened remain alive in the background, so the tests leave a tab, change something and come back
 * to compare positions, request counts or animation speeds. Several tests alter the browser
 * itself, for example by breaking a drawing function or speeding up idle work, to reach states
 * that are otherwise rare. Where something must not happen, they first wait for another event that
 * shows the app has had its chance.
 */
import { expect, test } from 'vitest';
import { xiaoman } from '../residents.ts';
import { openApp, openPage, openTab, returnToApp, withBrowser } from './app.ts';

withBrowser();

test("tabs keep their scroll position, and more of the resident's works load while scrolling", async () => {
  const { page, screen, standIn } = await openApp({ as: xiaoman });
  const bar = screen('/main/tab').getByRole('navigation');
  const tab = (name: string) => bar.getByText(name, { exact: true });
  const publish = page.getByRole('button', { name: '发布', exact: true });

  await tab('宠物管家').waitFor();
  expect(await publish.count()).toBe(0);

  const published = 'community/my/videos/published';
  // The works are requested once before their tab is opened. Waiting for that request makes sure
  // that `hold` catches the next one instead.
  await expect.poll(() => standIn.control.requestsTo(published)).toHaveLength(1);
  const answer = standIn.control.hold(published);
  await tab('我的').tap();
  await page.getByText('林小满').waitFor();
  await page.getByText('......更多').tap();
  await page.getByText('收起').tap();
  const works = page.getByRole('button', { name: '作品' });
  // `nth` counts from zero, so this is the 18th work. The 24th, further down, only has to appear
  // after the held answer is released.
  await works.nth(17).scrollIntoViewIfNeeded();
  // The end is in view before the works have loaded again.
  answer();
  await works.nth(23).scrollIntoViewIfNeeded();
  const place = (await works.nth(20).boundingBox())?.y;

  await tab('健康').tap();
  // Makes sure that the tab has really been left before it is opened again. Otherwise the
  // comparison of positions would prove nothing.
  await page.getByText('林小满').waitFor({ state: 'hidden' });
  await tab('我的').tap();
  await works.nth(20).waitFor();
  expect((await works.nth(20).boundingBox())?.y).toBe(place);

  // Another category starts at its first row, under the tabs.
  await page.getByRole('tab', { name: '喜欢' }).tap();
  // A negative position would mean that the old scroll offset was kept and the first row lies
  // above the screen.
  await expect.poll(async () => (await works.first().boundingBox())?.y).toBeGreaterThan(0);
});

test('the publish button goes where it is dragged, and a drag is no tap', async () => {
  const { page, screen } = await openApp({ as: xiaoman });
  await openTab(page, '社区广场');
  const publish = page.getByRole('button', { name: '发布', exact: true });
  await publish.hover();
  await page.mouse.down();
  // Moves in several steps, as a finger does, and lets go in the left half of the screen. The
  // button then settles at the left edge, at x = 1, not where it was dropped.
  await page.mouse.move(150, 500, { steps: 5 });
  await page.mouse.up();
  await expect.poll(async () => (await publish.boundingBox())?.x).toBe(1);
  // In landscape the screen is too low for that place. Back in portrait, the button returns to it.
  const place = await publish.boundingBox();
  await page.setViewportSize({ width: 812, height: 375 });
  await expect.poll(async () => (await publish.boundingBox())?.y).toBeLessThan(300);
  await page.setViewportSize({ width: 375, height: 812 });
  await expect.poll(() => publish.boundingBox()).toEqual(place);
  // Checked before the real tap below, which opens the same page and would hide a drag that was
  // mistaken for a tap.
  expect(await screen('/release/home').count()).toBe(0);
  await publish.tap();
  await screen('/release/home').waitFor();
});

test('the tab bar reaches the edge of the screen even if the phone reports its safe area late', async () => {
  const { page, screen } = await openApp({ as: xiaoman });
  const outline = screen('/main/tab').locator('nav > svg path');
  const height = async () => (await outline.boundingBox())?.height;
  await outline.waitFor();
  await expect.poll(height).toBe(60);
  // Set after the bar has been drawn at 60 pixels. The outline has to be redrawn at 60 + 34 = 94
  // instead of keeping its first size.
  await page.evaluate("document.documentElement.style.setProperty('--safe-area-inset-bottom', '34px')");
  await expect.poll(height).toBe(94);
});

test("a tab that fails to render doesn't affect the others, and 重试 brings it back", async () => {
  const { page, screen } = await openApp({ as: xiaoman, fault: /broken/ });
  const tab = (name: string) => screen('/main/tab').getByRole('navigation').getByText(name, { exact: true });
  await tab('我的').waitFor();
  await page.evaluate(() => {
    const pen = CanvasRenderingContext2D.prototype;
    const { measureText } = pen;
    // The tab opened next measures text while rendering, so it fails. The tab bar and the first
    // tab are already drawn by now.
    pen.measureText = () => {
      throw new Error('broken');
    };
    // The original function exists only inside the page, so a helper is left on `window` for the
    // later `mend()` to put it back.
    Object.assign(window, { mend: () => Object.assign(pen, { measureText }) });
  });
  await tab('我的').tap();
  await page.getByText('页面出错了').waitFor();
  await tab('健康').tap();
  await page.getByText('AI中医检测').waitFor();
  await page.evaluate('mend()');
  await tab('我的').tap();
  await page.getByText('重试').tap();
  await page.getByText('林小满').waitFor();
});

test('the styles of a prefetched page apply when it opens', async () => {
  // Runs idle work almost at once, so that prefetching doesn't depend on how busy the test machine
  // is.
  const initScript = 'window.requestIdleCallback = (run) => setTimeout(run)';
  const { page, screen } = await openApp({ as: xiaoman, initScript });
  await screen('/main/tab').waitFor();
  // The style sheet of a prefetched page is loaded but disabled, so that it can't affect the page
  // being shown.
  const isAsleep = () =>
    page.evaluate(() =>
      [...document.styleSheets].some(({ href, disabled }) => disabled && href?.includes('settings_appeal')),
    );
  // Some thirty other pages are prefetched before this one.
  await expect.poll(isAsleep, { timeout: 60_000 }).toBe(true);
  await openPage(page, '/settings/appeal');
  const text = screen('/settings/appeal').getByPlaceholder('请输入申诉内容');
  // Browsers let a textarea be resized by default, so `none` can only come from the page's own
  // style sheet, which must be enabled again.
  expect(await text.evaluate((field) => getComputedStyle(field).resize)).toBe('none');
});

test('a page that fails to render says so and can be left with 返回', async () => {
  const { page, screen } = await openApp({ as: xiaoman, fault: /TypeError/ });
  await screen('/main/tab').waitFor();
  // Without the pictures that it gets from other pages, this page throws.
  await openPage(page, '/album/img', {});
  await page.getByText('页面出错了').waitFor();
  await page.getByRole('button', { name: '返回' }).tap();
  await screen('/main/tab').waitFor();
});

test('animations stop while nobody can see them, and continue afterwards', async () => {
  const { page, screen } = await openApp({ as: xiaoman, reducedMotion: 'no-preference' });
  const character = screen('/main/tab').getByRole('img', { name: /小屿/ }).first();
  // A gesture shows a layer of the drawing for a moment.
  await character.tap();
  const sparkles = character.locator('[data-part="effects-sparkles"]');
  const countMoves = () => sparkles.evaluate((layer) => layer.getAnimations().length);
  // First the layer has to move, then its animations have to disappear. Checking only for 0 would
  // also pass if the tap had done nothing.
  await expect.poll(countMoves).toBeGreaterThan(0);
  await expect.poll(countMoves).toBe(0);

  // Collects the different playback rates of the tail's animations. `[1]` means that all of them
  // run and `[0]` that all stand still; with no animations the result would be `[]`, which fails
  // both.
  const speeds = () =>
    page.evaluate(() => [
      ...new Set(
        document
          .getAnimations()
          .filter(({ effect }) => (effect as KeyframeEffect).target?.closest('[data-part="tail"]'))
          .map(({ playbackRate }) => playbackRate),
      ),
    ]);
  await expect.poll(speeds).toEqual([1]);
  await openPage(page, '/kit');
  await expect.poll(speeds).toEqual([0]);
  await page.goBack();
  await expect.poll(speeds).toEqual([1]);

  await openTab(page, '我的');
  await expect.poll(speeds).toEqual([0]);
  await openPage(page, '/kit');
  // Waits until the main page counts as covered. Only then does going back uncover it, which must
  // not wake the character, as its tab is still hidden.
  await page.locator('[data-route="/main/tab"][data-covered]').waitFor({ state: 'attached' });
  await page.goBack();
  await screen('/main/tab').waitFor();
  expect(await speeds()).toEqual([0]);
  await openTab(page, '宠物管家');
  await expect.poll(speeds).toEqual([1]);
});

test('the server learns of a page that is opened right after the start', async () => {
  const { standIn } = await openApp({ as: xiaoman, at: '/secondh/home' });
  const reports = () => standIn.control.requestsTo('behavior/behavior/api/report');
  // Compares the whole list, so a second report or one about another page would fail too.
  await expect.poll(() => reports().map(({ body }) => body.pageName)).toEqual(['二手闲置']);
});

test('after a return to the app, a list that failed to load waits until its tab is selected', async () => {
  const { page, screen, standIn } = await openApp({ as: xiaoman });
  const asked = (path: string) => standIn.control.requestsTo(path).length;
  const list = 'shopping/api/product/search/getProductList';
  const tabs = screen('/main/tab');
  standIn.control.next(list, { status: 502 });
  await openTab(page, '本地商圈');
  await tabs.getByText('加载失败').waitFor();
  await openTab(page, '我的');
  // A request that isn't made can't be waited for. The visible tab reloads its own figures on each
  // return, so their count shows that the return has been handled before the list is checked.
  const before = asked('im/myFriend/communityStats');
  for (const times of [1, 2]) {
    await returnToApp(page);
    await expect.poll(() => asked('im/myFriend/communityStats')).toBeGreaterThanOrEqual(before + times);
  }
  // Only the failed request was made. Both returns left the hidden list alone.
  expect(asked(list)).toBe(1);
  await openTab(page, '本地商圈');
  await tabs.getByText('加载失败').waitFor({ state: 'detached' });
  expect(asked(list)).toBe(2);
});
