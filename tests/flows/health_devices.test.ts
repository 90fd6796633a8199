import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { relativesOf } from '../../server/shared/families.ts';
import { chen, xiaoman, zhou } from '../residents.ts';
import { chooseFiles, expectMessage, openApp, openPage, openTab, withBrowser } from './app.ts';
import { cameraThatSees } from './camera_film.ts';

withBrowser(...cameraThatSees('cabin_CY001'));

/** Opens the menu of 健康 once that tab is shown: while the tabs change, the assistant's menu is still visible. */
async function openMenu(page: Page) {
  await page.getByRole('tab', { name: '自己' }).waitFor();
  await page.getByRole('button', { name: '更多' }).filter({ visible: true }).first().tap();
}

test("a resident can measure a relative's pulse with a device and read the report", async () => {
  const { page, screen } = await openApp({ as: xiaoman });
  await openTab(page, '健康');
  await page.getByRole('tab', { name: '婆婆' }).tap();
  await openMenu(page);
  await page.getByText('我的设备').tap();
  await page.getByRole('button', { name: '去添加设备' }).tap();
  await page.getByRole('button', { name: '脉诊仪' }).tap();
  await page.getByRole('button', { name: /岚衡脉诊仪/ }).tap();

  const pulse = screen('/health/pulse-measurement');
  await pulse.getByText('周慧琴').waitFor();
  // The second tap of a double tap neither cancels the connection nor stops the measurement.
  await pulse.getByRole('button', { name: '点击连接' }).dblclick();
  await page.getByRole('button', { name: /^MV 脉诊仪 ?D0/ }).tap();
  await pulse.getByText('已连接').waitFor();
  await pulse.getByRole('button', { name: '开始测量' }).dblclick();
  await screen('/health/big-data/measuring').getByText('测量进行中').waitFor();
  const reports = screen('/health/pulse-measurement/reports');
  await reports.waitFor();
  await reports
    .getByRole('button', { name: /周慧琴的脉诊报告/ })
    .first()
    .tap();
  await screen('/health/pulse-measurement/report').getByText('脉率：72 次/分').first().waitFor();
  await page.goBack();
  await reports.waitFor();
  await page.goBack();
  await pulse.waitFor();
  await page.goBack();

  // The device is listed now, until it is unbound.
  for (const name of ['脉诊仪', '穿戴设备']) {
    await page.getByRole('heading', { name, exact: true }).last().waitFor();
    await page.goBack();
  }
  const mine = screen('/health/my-devices');
  await mine.getByText('MV 脉诊仪').waitFor();
  // The arrow beside 解绑 opens the device, as the rest of its card does.
  await mine.getByRole('listitem').tap({ position: { x: 332, y: 40 } });
  await pulse.waitFor();
  await page.goBack();
  await mine.getByRole('button', { name: '解绑' }).tap();
  await mine.getByText('暂无已绑定设备').waitFor();
});

test('a resident can join a health station by its code, and a family by the code of an invitation', async () => {
  const inviting = await openApp({ as: chen, at: '/health/share' });
  await inviting.page.getByRole('button', { name: '立即邀请' }).tap();
  const code = await inviting.page.getByRole('img', { name: '二维码' }).screenshot();

  const { page, screen } = await openApp({ as: zhou });
  const scan = async () => {
    await openMenu(page);
    await page.getByText('扫一扫').tap();
  };
  await openTab(page, '健康');
  await scan();
  await screen('/health/scan/cabin').getByText('澄屿花园健康小屋').waitFor();
  await page.getByRole('button', { name: '立即加入' }).tap();
  await screen('/main/tab').waitFor();

  // From here on the camera is refused, but codes can be read from the album.
  await page.evaluate(() => {
    navigator.mediaDevices.getUserMedia = async () => {
      throw new DOMException('Permission denied', 'NotAllowedError');
    };
  });
  await scan();
  await chooseFiles(screen('/health/scan').getByRole('button', { name: '相册' }), {
    name: 'code.png',
    mimeType: 'image/png',
    buffer: code,
  });
  const join = screen('/health/scan/join');
  await join.getByText('陈建平（13*******00）').waitFor();
  await join.getByRole('button', { name: '立即加入' }).tap();
  await expectMessage(page, '请填写您对于邀请人的关系');
  await join.getByPlaceholder('请输入称呼').fill('外甥');
  await join.getByRole('button', { name: '立即加入' }).tap();
  await screen('/main/tab').getByRole('tab', { name: '外甥' }).waitFor();

  // The one who invited her hasn't chosen what to call her yet, so they see her name.
  await inviting.page.evaluate("void nav.reset('/health/home')");
  await inviting.page.getByRole('tab', { name: '周慧琴' }).waitFor();
  expect(await page.getByText('功能建设中').count()).toBe(0);
});

test("a relative's device can be bound by its code even if the list of devices isn't open", async () => {
  const { page, screen, standIn } = await openApp({ as: xiaoman });
  await screen('/main/tab').waitFor();
  const [aunt] = relativesOf(standIn.world, standIn.world.byPhone(xiaoman));
  const whose = { selectedId: String(aunt?.id), fileId: String(aunt?.archive.id) };
  await openPage(page, '/health/scan', { state: 'manual', deviceType: 'watch', ...whose });
  const scan = screen('/health/scan');
  await scan.getByLabel('设备编码').fill('AXW2-000777');
  await scan.getByRole('button', { name: '确定' }).tap();
  await scan.getByText('绑定成功').waitFor();
  await scan.getByRole('button', { name: '确定' }).tap();
  await screen('/health/device/detail').getByText('AXW2-000777').waitFor();
  await page.getByRole('button', { name: '解绑设备' }).tap();
  await page.getByRole('button', { name: '确定解绑' }).tap();
  await expectMessage(page, '设备已解绑');
});
