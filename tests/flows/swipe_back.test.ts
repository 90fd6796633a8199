import { expect, test } from 'vitest';
import { xiaoman } from '../residents.ts';
import { openApp, withBrowser } from './app.ts';
import { fingers } from './fingers.ts';

withBrowser();

const moving = { reducedMotion: 'no-preference' } as const;

test('swiping from the edge moves the page, also over a web page, and closes it when far enough', async () => {
  const { page, screen } = await openApp({ ...moving, preferences: { main_agreement: 'true' } });
  const touch = await fingers(page);
  const pull = async (to: number) => {
    await touch('touchStart', [5, 400]);
    for (let x = 20; x <= to; x += 20) await touch('touchMove', [x, 400]);
  };
  await page.getByText('《用户协议》').tap();
  const web = screen('/common/web');
  await page.frameLocator('iframe').getByText('这里是《用户协议》的正文').waitFor();
  const left = async () => (await web.boundingBox())?.x;
  await expect.poll(left).toBe(0);

  await pull(80);
  expect(await left()).toBeGreaterThan(50);
  // Another finger on the screen doesn't leave the page hanging there.
  await touch('touchStart', [80, 400], [200, 500]);
  // Without this pause it would be a flick, which closes the page.
  await new Promise((resolve) => setTimeout(resolve, 300));
  await touch('touchEnd');
  await expect.poll(left).toBe(0);

  await pull(260);
  await touch('touchEnd');
  await screen('/login').waitFor();
});

test('pulling a sheet down far enough closes it, unless it has choices that need confirming', async () => {
  const { page, screen } = await openApp({ ...moving, as: xiaoman, at: '/kit' });
  const touch = await fingers(page);
  await screen('/kit').getByText('选择地址').tap();
  const sheet = page.getByRole('dialog');
  const top = async () => (await sheet.boundingBox())?.y ?? 0;
  await sheet.getByText('林国栋').waitFor();
  await page.locator('[data-moving]').waitFor({ state: 'detached' });
  const place = await top();

  await touch('touchStart', [180, 300]);
  for (let y = 320; y <= 380; y += 20) await touch('touchMove', [180, y]);
  expect(await top()).toBeGreaterThan(place + 50);
  await new Promise((resolve) => setTimeout(resolve, 300));
  await touch('touchEnd');
  await expect.poll(top).toBe(place);

  // A sheet that is pulled far down and then flicked up again stays open.
  await touch('touchStart', [180, 300]);
  for (let y = 320; y <= 600; y += 20) await touch('touchMove', [180, y]);
  await new Promise((resolve) => setTimeout(resolve, 300));
  await Promise.all([touch('touchMove', [180, 520]), touch('touchEnd')]);
  await expect.poll(top).toBe(place);

  await touch('touchStart', [180, 300]);
  for (let y = 320; y <= 600; y += 20) await touch('touchMove', [180, y]);
  await touch('touchEnd');
  await sheet.waitFor({ state: 'detached' });

  await screen('/kit').getByText('选择服务时间').tap();
  await sheet.getByText('明天').waitFor();
  await page.locator('[data-moving]').waitFor({ state: 'detached' });
  const still = await top();
  await touch('touchStart', [180, 400]);
  for (let y = 420; y <= 480; y += 20) await touch('touchMove', [180, y]);
  expect(await top()).toBe(still);
});

test('the second tap of a double tap never hits what the first one uncovered', async () => {
  const { page, screen } = await openApp({
    ...moving,
    as: xiaoman,
    at: '/kit',
    permissions: ['geolocation'],
    geolocation: { latitude: 30.3208, longitude: 120.1432 },
  });
  await page.locator('[data-moving]').waitFor({ state: 'detached' });
  // Sends the second tap before the first one has had any effect.
  const tapTwice = (x: number, y: number) =>
    Promise.all([page.touchscreen.tap(x, y), page.touchscreen.tap(x, y)]);

  // Behind the message lies the arrow that leaves the page.
  await page.getByRole('button', { name: '顶部提示' }).tap();
  const message = page.getByRole('status').getByRole('button');
  // Waits until the message is in place.
  await message.tap({ trial: true });
  await tapTwice(25, 25);
  await message.waitFor({ state: 'detached' });
  expect(await screen('/kit').count()).toBe(1);

  // On the page below, the resident's location is in the place of the back arrow. It opens a sheet.
  await tapTwice(25, 25);
  await page.locator('[data-route="/kit"]').waitFor({ state: 'detached' });
  expect(await page.getByRole('dialog').count()).toBe(0);

  // Behind a sheet's last row lies the tab bar.
  await screen('/main/tab').locator('header button').first().tap();
  await page.getByPlaceholder('请搜索关键字').fill('澄屿');
  await page.getByText('搜索', { exact: true }).tap();
  await page.getByText('澄屿图书馆').waitFor();
  await tapTwice(112, 780);
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  expect(await screen('/main/tab').locator('[aria-current]').textContent()).toBe('宠物管家');
});

test("focusing a button while its page slides in doesn't scroll the app sideways", async () => {
  const { page } = await openApp({ ...moving, as: xiaoman, at: '/kit' });
  await page.locator('[data-moving]').waitFor({ state: 'detached' });
  const aside = await page.evaluate(async () => {
    nav.push('/kit');
    await new Promise(requestAnimationFrame);
    const coming = [...document.querySelectorAll('[data-route="/kit"]')].at(-1);
    coming?.querySelector('button')?.focus();
    return coming?.parentElement?.scrollLeft;
  });
  expect(aside).toBe(0);
});
