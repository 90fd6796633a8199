import { expect, test } from 'vitest';
import { cheng } from '../residents.ts';
import { openApp, withBrowser } from './app.ts';
import { cameraThatSees } from './camera_film.ts';

withBrowser(...cameraThatSees('qztkm_1948327650219480001'));

test("scanning a door's code opens it once, and after a failure it can be tried again", async () => {
  const { page, screen, standIn } = await openApp({ as: cheng, at: '/square/community/home' });
  const asked = () => standIn.control.requestsTo('property/access/user/open');
  standIn.control.next('property/access/user/open', { envelope: { code: 500, msg: '设备离线，请联系物业' } });
  await page.getByRole('tab', { name: '一键开门' }).tap();
  await page.getByText('设备离线，请联系物业').waitFor();
  expect(asked()).toHaveLength(1);
  await page.getByRole('button', { name: '重新开门' }).tap();
  await page.getByText('开锁成功').waitFor();
  await page.getByText('南门人行闸机').waitFor();
  const [first, second] = asked().map(({ body }) => body);
  expect(second?.deviceId).toBe(1948327650219480001n);
  expect(second?.requestId).not.toBe(first?.requestId);
  await page.getByRole('button', { name: '完成' }).tap();
  await screen('/square/community/home').waitFor();
  expect(asked()).toHaveLength(2);
});
