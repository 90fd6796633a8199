import { expect, test } from 'vitest';
import { xiaoman } from '../residents.ts';
import { openApp, openPage, withBrowser } from './app.ts';
import { fingers } from './fingers.ts';

withBrowser();

test('a map can be reloaded after a failure and moved with a finger, and a tap sets its pin', async () => {
  const { page, screen } = await openApp({ as: xiaoman });
  await screen('/main/tab').waitFor();
  await page.route(/staticmap/, (route) => route.abort());
  await openPage(page, '/kit');
  const center = page.getByLabel('地图中心');
  const map = center.locator('xpath=preceding-sibling::div[1]/div');
  await map.getByText('地图加载失败').waitFor();
  await page.unroute(/staticmap/);
  await map.getByRole('button', { name: '重试' }).tap();
  const picture = map.locator('img');
  await expect
    .poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth))
    .toBeGreaterThan(600);

  await map.scrollIntoViewIfNeeded();
  const { x = 0, y = 0, width = 0, height = 0 } = (await map.boundingBox()) ?? {};
  const touch = await fingers(page);
  await touch('touchStart', [x + 100, y + 100]);
  for (let i = 1; i <= 10; i++)
    await touch('touchMove', [x + 100 + 6 * i, y + 100 + 4 * i], [x + 30, y + 30]);
  await touch('touchEnd');
  await expect.poll(() => center.innerText()).toBe('-60,-40');

  const [toX, toY] = [x + 60, y + 200];
  await page.touchscreen.tap(toX, toY);
  const tip = map.locator('svg').locator('../..');
  await expect.poll(async () => Math.round((await tip.boundingBox())?.x ?? 0)).toBe(Math.round(toX));
  expect((await tip.boundingBox())?.y).toBeCloseTo(toY, 0);
  expect([width > 300, height]).toEqual([true, 320]);
  expect(await center.innerText()).toBe('-60,-40');
});

test('a message appears when the phone refuses a call, the navigation or copying', async () => {
  const { page } = await openApp({ as: xiaoman, at: '/kit' });
  const asked = await page.evaluateHandle(() => {
    const addresses: string[] = [];
    window.open = (address) => {
      addresses.push(String(address));
      return null;
    };
    navigator.clipboard.writeText = () => Promise.reject(new Error());
    return addresses;
  });
  const places = page
    .locator('section')
    .filter({ has: page.getByRole('heading', { name: '地图与外部应用' }) });
  for (const [button, message] of [
    ['打电话', '无法拨打电话'],
    ['导航', '打开导航失败'],
    ['复制', '复制失败，请重试'],
  ] as const) {
    await places.getByRole('button', { name: button, exact: true }).tap();
    await page.getByText(message).waitFor();
  }
  expect(await asked.jsonValue()).toEqual([
    'tel:13800138000',
    expect.stringMatching(/navigation\?to=122\.1204,37\.5133,%E6%BE%84/),
    expect.stringMatching(/^geo:37\.5133,122\.1204\?q=/),
  ]);
});
