import { expect, test } from 'vitest';
import { xiaoman } from '../residents.ts';
import { expectMessage, openApp, withBrowser } from './app.ts';

withBrowser();

test('a new resident accepts the agreement, signs in with an SMS code and reaches the tabs', async () => {
  const { page, standIn, screen } = await openApp();

  await page.getByText('不同意').tap();
  await page.getByText('再次查看').tap();
  // A browser can't close the app, so the resident gets another chance.
  await page.getByRole('button', { name: '不同意' }).tap();
  await page.getByText('退出应用').tap();
  await page.getByText('《澄屿坊用户服务协议》').first().tap();
  await page.frameLocator('iframe').getByText('这里是《用户协议》的正文').waitFor();
  await page.getByLabel('返回').tap();
  await page.getByRole('button', { name: '同意', exact: true }).tap();

  const phone = page.getByPlaceholder('请输入手机号');
  const code = page.getByPlaceholder('请输入验证码');
  await phone.fill('+86 １５５ 1234 5678 90');
  expect(await phone.inputValue()).toBe('15512345678');
  await code.fill('123456');
  await page.getByText('发送验证码').tap();
  // With the keyboard open, the button 登录 is still visible.
  await page.setViewportSize({ width: 375, height: 476 });
  const button = await page.getByRole('button', { name: '登录' }).boundingBox();
  expect((button?.y ?? 0) + (button?.height ?? 0)).toBeLessThan(476);
  await page.setViewportSize({ width: 375, height: 812 });
  await page.getByText(/^\d\ds$/).waitFor();

  // The next digits replace an earlier code.
  await page.keyboard.type('000000');
  expect(await code.inputValue()).toBe('000000');
  await page.getByRole('button', { name: '登录' }).tap();
  await page.getByText('已阅读并同意').tap();
  await page.getByText('温馨提示:验证码错误或已失效').waitFor();

  await code.fill(standIn.world.code('15512345678') ?? '');
  await page.getByRole('button', { name: '登录' }).tap();
  // New residents are asked to fill in their archive, and can skip it.
  await page.getByRole('button', { name: '跳过' }).tap();
  await screen('/main/tab').waitFor();

  // After a restart the resident is still signed in. Only the archive is asked for again, as it is still missing.
  await page.reload();
  await page.getByRole('button', { name: '跳过' }).waitFor();
  // Going back skips it, too, although there is no page below.
  await page.goBack();
  await screen('/main/tab').waitFor();
});

test('signing in works with full storage and a slow dictionary server', async () => {
  const { page, standIn, screen } = await openApp({ preferences: { main_agreement: 'true' } });
  await screen('/login').waitFor();
  await page.evaluate(() => {
    Storage.prototype.setItem = () => {
      throw new DOMException("Failed to execute 'setItem' on 'Storage'", 'QuotaExceededError');
    };
  });
  standIn.control.next('system/dict/data/front/map', { delay: 30_000 });
  await page.getByPlaceholder('请输入手机号').fill(xiaoman);
  await page.getByText('发送验证码').tap();
  await page.getByText(/^\d\ds$/).waitFor();
  await page.getByPlaceholder('请输入验证码').fill(standIn.world.code(xiaoman) ?? '');
  const submit = page.getByRole('button', { name: '登录' });
  // The server accepts the code, which is valid only once, but its response is lost.
  standIn.control.next('auth/front/login/mobile', { loseResponse: true });
  await submit.tap();
  await page.getByText('已阅读并同意').tap();
  await page.getByText('网络连接失败').waitFor();
  await submit.tap();
  await page.getByText('验证码可能已在上次登录时用掉，请重新获取').waitFor();
  await page.getByPlaceholder('请输入验证码').fill(standIn.world.sendCode(xiaoman));
  await submit.tap();
  await screen('/main/tab').waitFor();
});

test("重试 opens the first page after its code couldn't be loaded", async () => {
  const { page, screen } = await openApp({ as: xiaoman, fault: /dynamically imported module/ });
  await screen('/main/tab').waitFor();
  const code = /assets\/home.*\.js/;
  await page.route(code, (route) => route.abort());
  await page.reload();
  const retry = page.getByRole('button', { name: '重试' });
  await retry.waitFor();
  await page.unroute(code);
  await retry.tap();
  await screen('/main/tab').waitFor();
});

test('an expired sign-in leads back to the sign-in page', async () => {
  const { page, standIn, screen } = await openApp({ as: xiaoman });
  await screen('/main/tab').waitFor();
  // The sign-in expires while the app is closed. An open app would notice it with its next request.
  await page.goto('about:blank');
  standIn.world.revoke(xiaoman);
  await page.goto(standIn.url);
  await expectMessage(page, '登录已过期，请重新登录');
  await screen('/login').waitFor();
  expect(await page.evaluate(() => localStorage.getItem('auth_token'))).toBeNull();
});

test('a forced update keeps the resident out until it is installed', async () => {
  const { page, standIn, screen } = await openApp({ preferences: { main_agreement: 'true' } });
  await screen('/login').waitFor();
  const update = { needUpdate: '1', forceUpdate: true, versionName: '2.0.0', updateUrl: 'weixin://none' };
  standIn.control.next('system/appVersion/check', { envelope: { code: 200, data: update } });
  await page.reload();
  await page.getByText('v2.0.0').waitFor();
  await page.goBack();
  await page.getByText('发现新版本').waitFor();
  expect(await page.getByText('稍后再说').count()).toBe(0);
});

test('the app also starts in older web views, which lack functions', async () => {
  const lack = () => {
    for (const kind of [Array, String, Object.getPrototypeOf(Int8Array)])
      for (const name of ['at', 'findLast', 'findLastIndex', 'toReversed', 'toSorted', 'toSpliced', 'with'])
        delete kind.prototype[name];
    Reflect.deleteProperty(Object, 'hasOwn');
    Reflect.deleteProperty(AbortSignal.prototype, 'throwIfAborted');
  };
  const { screen } = await openApp({ as: xiaoman, initScript: `(${lack})()` });
  await screen('/main/tab').waitFor();
});
