import type { Locator } from 'playwright-core';
import { expect, test } from 'vitest';
import type { RouteName } from '@/app/core/navigation/page_types';
import { postsOf } from '../../server/shared/posts.ts';
import { xiaoman, zhou } from '../residents.ts';
import { openApp, openPage, withBrowser } from './app.ts';

withBrowser();

const insets = { top: 44, bottom: 34 };
const height = 812;

test("the buttons that end pages and sheets are just above the phone's own bar and can be tapped", async () => {
  const { page, screen, standIn } = await openApp({ as: xiaoman, reducedMotion: 'reduce' });
  const phone = await page.context().newCDPSession(page);
  await phone.send('Emulation.setSafeAreaInsetsOverride', { insets });
  await screen('/main/tab').waitFor();
  const button = (name: string | RegExp, within: Locator = page.locator('main:not([inert])')) =>
    within.getByRole('button', { name, exact: true }).first();
  const sheet = page.locator('[data-sheet]');

  await page.evaluate("void nav.reset('/main/tab', { tabIndex: 3, squareCurrentIndex: 0 })");
  const film = page.locator('div:not([inert]) > article');
  // With `trial`, Playwright only checks that the tap would hit the button.
  await button('分享', film).tap({ trial: true });
  const words = await film.locator('time').boundingBox();
  const mascot = await screen('/main/tab').locator('nav > button').boundingBox();
  expect(words?.y).toBeLessThan((mascot?.y ?? 0) - 40);

  await page.getByRole('tab', { name: '图文' }).tap();
  await page.mouse.move(180, 400);
  /** Scrolls the top page's list to its end, and expects that to be above `y`. */
  const endsAbove = (y: number) =>
    expect
      .poll(async () => {
        await page.mouse.wheel(0, 5000);
        const end = page.locator('main:not([inert])').getByText('没有更多了');
        const box = (await end.isVisible()) && (await end.boundingBox());
        return box ? box.y + box.height : height;
      })
      .toBeLessThanOrEqual(y);
  await endsAbove(mascot?.y ?? 0);
  await openPage(page, '/mine/publish');
  await screen('/mine/publish').waitFor();
  await endsAbove(height - insets.bottom);
  await page.evaluate("void nav.popUntil('/main/tab')");

  const peer = { userId: String(standIn.world.byPhone(zhou).id), name: '周阿姨', avatar: '' };
  const post = postsOf(standIn.world).find(({ kind }) => kind === 'article');
  const feet: [route: RouteName, args: object, tapped: string | undefined, last: string | RegExp][] = [
    ['/imgt/detail', { id: String(post?.id) }, undefined, /说点什么/],
    ['/pet-manager/private-chat', peer, '通话', '取消'],
    ['/mine/sold-orders', {}, '筛选订单', '确定'],
    ['/mine/sold-orders', {}, '去发货', '确认发货'],
    ['/mine/publish', {}, '降价', '确定'],
  ];
  for (const [route, args, tapped, last] of feet) {
    await openPage(page, route, args);
    if (tapped) await button(tapped).tap();
    const foot = button(last, tapped ? sheet : undefined);
    await foot.tap({ trial: true });
    const box = await foot.boundingBox();
    const air = height - insets.bottom - (box?.y ?? 0) - (box?.height ?? 0);
    expect(air, last.toString()).toBeGreaterThanOrEqual(0);
    expect(air, last.toString()).toBeLessThan(30);
    await page.evaluate("void nav.popUntil('/main/tab')");
    await screen('/main/tab').waitFor();
  }
});
