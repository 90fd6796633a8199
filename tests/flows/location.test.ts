/*
 * Checks what the app does with the phone's position: asking for consent, sending the city,
 * choosing a place on a map and reporting in the background. The first two tests use the browser's
 * own geolocation. The last one runs the app inside an imitated phone shell, whose plugins answer
 * as the test decides and record the calls made to them.
 */
import { expect, test } from 'vitest';
import { xiaoman } from '../residents.ts';
import { openApp, withBrowser } from './app.ts';
import { callsOf, phoneShell } from './phone_shell.ts';

withBrowser();

const here = { latitude: 30.2929, longitude: 120.1473, accuracy: 20 };

test("the first start asks for consent to use the location, then sends the resident's city", async () => {
  const { page, standIn } = await openApp({
    permissions: ['geolocation'],
    geolocation: here,
    preferences: { main_agreement: 'true', location_purpose_consent_v2: 'false' },
  });
  await page.getByText('“澄屿坊”请求访问您的位置信息').waitFor();
  await page.getByRole('button', { name: '继续' }).tap();
  await expect
    .poll(() => standIn.control.requestsTo('mcp/api/localized/recommendation')[0]?.body)
    .toMatchObject({ city_code: '330100', city_name: '杭州市', cold_start: true });
});

test('a place can be searched by name, and back closes the sheet without changing the choice', async () => {
  const { page } = await openApp({
    as: xiaoman,
    at: '/kit',
    permissions: ['geolocation'],
    geolocation: here,
  });
  await page.getByRole('button', { name: '选择位置' }).tap();
  const sheet = page.getByRole('dialog');
  await sheet.getByText('当前位置（澄屿花园）').waitFor();
  await sheet.getByPlaceholder('请搜索关键字').fill('澄屿公园');
  await sheet.getByRole('button', { name: '澄屿公园' }).tap();
  await page.getByText('浙江省杭州市拱墅区澄屿公园').waitFor();
  // An image that hasn't loaded has a natural width of 0, so this waits for the real map, not just
  // for its element.
  await expect
    .poll(() => page.getByAltText('地图').evaluate((map: HTMLImageElement) => map.naturalWidth))
    .toBe(702);

  await page.getByRole('button', { name: '选择位置' }).tap();
  // The place chosen before is marked when the sheet opens again, so closing it with back has a
  // choice to preserve.
  await sheet.getByRole('button', { name: '澄屿公园', pressed: true }).waitFor();
  await page.goBack();
  await sheet.waitFor({ state: 'detached' });
  expect(await page.getByText('浙江省杭州市拱墅区澄屿公园').isVisible()).toBe(true);
});

test('the phone asks once for background location, reports its location and shows a notification', async () => {
  // This function is inserted into the init script as text and runs in the page. It can't reach
  // `here` or anything else outside it, so the coordinates are repeated.
  const beLocated = () => {
    const position = { latitude: 30.2929, longitude: 120.1473, accuracy: 20, timestamp: Date.now() };
    // Location is granted in the foreground but refused in the background. The position must be
    // reported all the same.
    Object.assign(window.phone.answers, {
      'Geolocation.checkPermissions': () => ({ location: 'granted' }),
      'LocationAlways.checkPermissions': () => ({ backgroundLocation: 'prompt' }),
      'LocationAlways.requestPermissions': () => ({ backgroundLocation: 'denied' }),
      'LocationAlways.start': () => position,
    });
  };
  const { page, standIn } = await openApp({
    as: xiaoman,
    initScript: `${phoneShell()}(${beLocated})()`,
  });
  await expect.poll(() => standIn.control.requestsTo('community/ymPush/location/report')).toHaveLength(1);
  expect(await callsOf(page, 'LocationAlways', 'requestPermissions')).toHaveLength(1);
  expect(await callsOf(page, 'LocationAlways', 'start')).toMatchObject([{ title: '澄屿坊正在获取位置' }]);
});
