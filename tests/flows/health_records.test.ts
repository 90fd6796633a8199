import { expect, test } from 'vitest';
import { dayText, today } from '@/app/core/utils/days';
import { xiaoman, zhou } from '../residents.ts';
import { chooseFiles, expectMessage, openApp, openPage, openTab, returnToApp, withBrowser } from './app.ts';
import { fingers } from './fingers.ts';

withBrowser();

test('a medicine can be added and marked as taken, which also shows on another phone', async () => {
  const { page, screen } = await openApp({ as: zhou, at: '/health/medication' });
  const medicines = screen('/health/medication');
  await medicines.getByRole('tab', { name: '添加用药' }).tap();
  await medicines.getByLabel('药物名称').fill('钙片');
  await medicines.getByRole('button', { name: /单次剂量/ }).tap();
  await page.getByLabel('剂量', { exact: true }).fill('2粒');
  await page.getByRole('button', { name: /剂量单位/ }).tap();
  await page.getByRole('button', { name: '粒', exact: true }).tap();
  await page.getByRole('button', { name: '确定' }).tap();
  await medicines.getByRole('button', { name: /服用频次/ }).tap();
  await page.getByRole('button', { name: '每日两次' }).tap();
  // Only the first day is chosen. Without a last day, the medicine has no end.
  await medicines.getByRole('button', { name: /起止日期/ }).tap();
  await page.locator('[data-sheet]').getByText('今').tap();
  await page.getByRole('button', { name: '确定' }).tap();
  await medicines.getByRole('button', { name: /起止日期.*\d 起$/ }).waitFor();
  // The app restarts before the form is saved.
  await page.reload();
  await screen('/main/tab').waitFor();
  await openPage(page, '/health/medication');
  await medicines.getByRole('button', { name: /单次剂量.*2粒$/ }).waitFor();
  await medicines.getByLabel('当前剩余药量').fill('30');
  await medicines.getByRole('button', { name: '保存' }).tap();

  const added = medicines.getByRole('article', { name: '钙片', exact: true });
  await added.getByText('每次2粒，每日两次').waitFor();
  const other = await openApp({ as: zhou, at: '/health/medication' });
  const same = other.screen('/health/medication').getByRole('article', { name: '钙片', exact: true });
  await same.getByRole('button', { name: '标记已服' }).waitFor();
  await added.getByRole('button', { name: '标记已服' }).tap();
  await added.getByText('今天已服1次，还有1次').waitFor();
  await added.getByText('剩余28粒').waitFor();
  // Somebody comes back to the app on the other phone.
  await returnToApp(other.page);
  await same.getByText('今天已服1次，还有1次').waitFor();
  await same.getByRole('button', { name: '标记已服' }).tap();
  await same.getByText('✓ 已服').waitFor();
  await medicines.getByRole('tab', { name: '历史用药' }).tap();
  await medicines.getByText('缬沙坦胶囊').waitFor();
  await medicines.getByPlaceholder('请搜索关键字').fill('钙片');
  await page.keyboard.press('Enter');
  await medicines.getByText('暂无历史用药').waitFor();
});

test('a medicine that the doctor has stopped can end today', async () => {
  const { page, screen } = await openApp({ as: zhou, at: '/health/medication' });
  const medicines = screen('/health/medication');
  const stopped = medicines.getByRole('article', { name: '苯磺酸氨氯地平片' });
  await stopped.getByRole('button', { name: '修改' }).tap();
  await medicines.getByRole('button', { name: /起止日期/ }).tap();
  await page.locator('[data-sheet]').getByText('今').tap();
  await page.getByRole('button', { name: '确定' }).tap();
  await page.getByRole('button', { name: '服到这天为止' }).tap();
  const period = new RegExp(`起止日期.*\\d 至 ${dayText(today())}$`);
  await medicines.getByRole('button', { name: period }).waitFor();
});

test('daily tasks can be ticked off, and turned off after a confirmation', async () => {
  const { page, screen } = await openApp({ as: zhou, at: '/health/task' });
  const tasks = screen('/health/task');
  await tasks.getByRole('button', { name: '打卡', exact: true }).first().tap();
  await tasks.getByText('25%').waitFor();
  await tasks.getByRole('button', { name: '关闭' }).tap();
  await page.getByRole('button', { name: '确定' }).tap();
  await tasks.getByText('暂无健康任务').waitFor();
  await page.getByText('您确定要关闭每日的健康任务吗？').waitFor({ state: 'detached' });
});

test('a medical report can be uploaded as pictures and opened again', async () => {
  const { page, screen, standIn } = await openApp({ as: xiaoman, at: '/health/report' });
  const reports = screen('/health/report');
  await reports.getByPlaceholder('搜索报告').fill('胸片');
  await reports.getByRole('button', { name: '搜索' }).tap();
  await reports.getByRole('button', { name: '上传报告' }).tap();
  const form = screen('/health/report/upload');
  await form.getByLabel('报告标题').fill('年度体检');
  await form.getByLabel('机构名称').fill('威海市中心医院');
  await chooseFiles(form.getByRole('button', { name: '添加图片' }), 'server/assets/categories/food.webp');
  await form.getByRole('button', { name: '确定' }).tap();
  await reports.getByRole('button', { name: /年度体检/ }).tap();
  const report = screen('/health/report/detail');
  await report.getByText('威海市中心医院').waitFor();
  await report.getByRole('button', { name: '第1张图片' }).waitFor();

  // Leaving while the pictures are uploading adds no second report.
  await openPage(page, '/health/report/upload');
  await form.getByLabel('报告标题').fill('别人的报告');
  const answer = standIn.control.hold('file/uploadFiles');
  await chooseFiles(form.getByRole('button', { name: '添加图片' }), 'server/assets/categories/food.webp');
  const uploaded = page.waitForResponse(/uploadFiles/);
  await form.getByRole('button', { name: '确定' }).tap();
  await form.getByRole('button', { name: '返回' }).tap();
  await page.getByRole('button', { name: '离开' }).tap();
  answer();
  await (await uploaded).finished();
  await report.waitFor();
  expect(standIn.control.requestsTo('health/front/report/add')).toHaveLength(1);
});

test('a geofence that was set is there when the page is opened again', async () => {
  const at = { latitude: 37.5133, longitude: 122.1204 };
  const { page, screen, standIn } = await openApp({
    as: xiaoman,
    at: '/health/geofence',
    permissions: ['geolocation'],
    geolocation: at,
  });
  const fence = screen('/health/geofence');
  await fence.getByRole('slider').fill('250');
  await fence.getByRole('button', { name: '设置围栏' }).tap();
  await expectMessage(page, '围栏设置成功');
  standIn.control.next('health/iot/app/fence/relative', { status: 502 });
  await openPage(page, '/health/geofence');
  await fence.getByRole('button', { name: '重新加载' }).tap();
  await fence.getByText('250米').waitFor();
});

test('a geofence can only be set after its centre was chosen', async () => {
  const { page, screen, standIn } = await openApp({ as: xiaoman, at: '/health/home', permissions: [] });
  const home = screen('/health/home');
  await home.getByRole('tab', { name: '婆婆' }).tap();
  await home.getByRole('button', { name: '更多' }).tap();
  standIn.control.next('health/iot/app/fence/check-device', {
    envelope: { code: 200, data: { devices: [{}] } },
  });
  await page.getByText('电子围栏').tap();
  const fence = screen('/health/geofence');
  const set = fence.getByRole('button', { name: '设置围栏' });
  await set.tap();
  await expectMessage(page, '请先选择围栏圆心');
  await page.touchscreen.tap(187, 300);
  await set.tap();
  await expectMessage(page, '围栏设置成功');
});

test('the report 五运六气 can be swiped page by page, and loads only the pages that are opened', async () => {
  const { page, screen, standIn } = await openApp({ as: xiaoman, reducedMotion: 'reduce' });
  await openTab(page, '健康');
  await page.getByRole('button', { name: '五运六气' }).tap();
  const report = screen('/health/reports');
  await report.getByText('五运六气分析').waitFor();
  const movements = 'velmora-langchain4j/api/Movements5';
  expect(standIn.control.requestsTo(`${movements}/regulation`)).toHaveLength(0);
  const touch = await fingers(page);
  await touch('touchStart', [320, 500]);
  for (const x of [280, 220, 150, 80]) await touch('touchMove', [x, 500]);
  await touch('touchEnd');
  await report.getByRole('tab', { name: '调理建议', selected: true }).waitFor();
  await report.getByText('运动建议').waitFor();
  expect(standIn.control.requestsTo(`${movements}/constitution`)).toHaveLength(0);
});
