import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { catalogueOf } from '../../server/shared/catalogue.ts';
import { xiaoman } from '../residents.ts';
import { expectMessage, openApp, openPage, openTab, withBrowser } from './app.ts';

withBrowser();

async function openKit() {
  const { page } = await openApp({ as: xiaoman, at: '/kit' });
  const button = page.getByRole('button', { name: '昵称' });
  await button.scrollIntoViewIfNeeded();
  const { x, y, width, height } = (await button.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 };
  const dialog = page.getByRole('dialog', { name: '修改昵称' });
  return { page, button, dialog, x: x + width / 2, y: y + height / 2 };
}

/**
 * Taps a button, and its place again once `changed` resolves. That tap must be ignored as the second of a double tap, but
 * not the one after it.
 */
async function tapThrice(page: Page, button: Locator, changed: () => Promise<unknown>) {
  const moving = page.locator('[data-moving]');
  await button.scrollIntoViewIfNeeded();
  await moving.waitFor({ state: 'detached' });
  const { x, y, width, height } = (await button.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 };
  // Collects the times of all clicks that the app lets through.
  const clicks = await page.evaluateHandle(() => {
    const times: number[] = [];
    addEventListener('click', ({ timeStamp }) => times.push(timeStamp), true);
    return times;
  });
  const phone = await page.context().newCDPSession(page);
  const start = Date.now() / 1000;
  // The taps carry their own times, so that the app sees the same pauses on a slow machine.
  const tap = async (after: number) => {
    const timestamp = start + after;
    const touchPoints = [{ x: x + width / 2, y: y + height / 2 }];
    await phone.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints, timestamp });
    await phone.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [], timestamp });
  };
  await tap(0);
  await changed();
  await moving.waitFor({ state: 'detached' });
  await tap(0.5);
  await tap(0.9);
  await expect
    .poll(() => clicks.evaluate((times) => times.map((time) => Math.round((time - (times[0] ?? 0)) / 100))))
    .toEqual([0, 9]);
}

test('a long press on a button counts as a tap, and the focus returns to it after the dialog', async () => {
  const { page, button, dialog, x, y } = await openKit();
  // For a long press, web views send this event instead of a click. Headless Chromium sends neither.
  const menu = { bubbles: true, cancelable: true, pointerType: 'touch' };
  await page.evaluate((init) => {
    addEventListener(
      'pointerdown',
      ({ target }) => target?.dispatchEvent(new PointerEvent('contextmenu', init)),
      {
        once: true,
      },
    );
  }, menu);
  const phone = await page.context().newCDPSession(page);
  await phone.send('Input.synthesizeTapGesture', { x, y, duration: 1000, gestureSourceType: 'touch' });
  await dialog.getByRole('button', { name: '取消' }).tap();
  await expect.poll(() => button.evaluate((one) => one === document.activeElement)).toBe(true);
});

test('the second tap of a slow double tap is ignored when the first one has opened or closed a dialog', async () => {
  const { page, button, dialog } = await openKit();
  await tapThrice(page, button, () => dialog.waitFor());
  await page.reload();
  await openPage(page, '/kit');
  await button.tap();
  await tapThrice(page, dialog.getByRole('button', { name: '取消' }), () =>
    dialog.waitFor({ state: 'detached' }),
  );
});

test('the second tap of a slow double tap on 保存 does not change the main tab', async () => {
  const { page, screen } = await openApp({ as: xiaoman });
  await openTab(page, '健康');
  await page.getByRole('button', { name: '档案信息' }).tap();
  const save = screen('/health/archive').getByRole('button', { name: '保存' });
  await tapThrice(page, save, () => screen('/main/tab').waitFor());
  await screen('/main/tab').locator('[aria-current]', { hasText: '宠物管家' }).waitFor();
});

test('the second tap of a slow double tap on 我的设备 does not unbind the device that appears there', async () => {
  const { page, screen } = await openApp({ as: xiaoman, at: '/health/home' });
  const home = screen('/health/home');
  await home.getByRole('tab', { name: '爸爸' }).tap();
  await home.getByRole('button', { name: '更多' }).tap();
  const unbind = screen('/health/my-devices').getByRole('button', { name: '解绑' });
  await tapThrice(page, page.getByRole('button', { name: '我的设备' }), () => unbind.waitFor());
});

test('the second tap of a slow double tap does not delete the next row, which has moved up', async () => {
  const { page } = await openApp({ as: xiaoman, at: '/mall/address-select' });
  const buttons = page.getByRole('button', { name: '删除地址' });
  await buttons.first().waitFor();
  // The next row is higher, so its address comes under the finger, not its button.
  await page.addStyleTag({ content: 'section:nth-last-of-type(2) b { padding-bottom: 24px }' });
  const count = await buttons.count();
  await tapThrice(page, buttons.first(), () => expect.poll(() => buttons.count()).toBe(count - 1));
});

test('a button that needs data says so while the data is loading, and works afterwards', async () => {
  const { page, standIn, screen } = await openApp({ as: xiaoman });
  const tenantId = catalogueOf(standIn.world).shops[0]?.id;
  const answer = standIn.control.hold('shopping/api/community/tenant/getTenantInfoById');
  await openPage(page, '/mall/shop-detail', { tenantId: String(tenantId) });
  const share = screen('/mall/shop-detail').getByRole('button', { name: '分享' });
  await share.tap();
  await expectMessage(page, '正在获取店家信息，请稍候');
  answer();
  await screen('/mall/shop-detail').getByText('营业时间').waitFor();
  await share.tap();
  await page.getByRole('button', { name: '微信好友' }).waitFor();
});
