import { expect, test } from 'vitest';
import { xiaoman } from '../residents.ts';
import { expectMessage, openApp, withBrowser } from './app.ts';

withBrowser();

async function openKit() {
  const app = await openApp({ as: xiaoman, at: '/kit' });
  const { page } = app;
  const sheet = page.getByRole('dialog');
  const chosen = page.getByLabel('选择结果');
  return {
    ...app,
    sheet,
    open: (name: string) => page.getByRole('button', { name, exact: true }).tap(),
    closed: () => sheet.waitFor({ state: 'detached' }),
    chosen: async () => (await chosen.innerText()).trim(),
  };
}

test('the address sheet can be reloaded after a failure, a tap selects, and closing changes nothing', async () => {
  const { page, standIn, sheet, open, closed, chosen } = await openKit();
  standIn.control.next('visit/address/androidList', { envelope: { code: 500, msg: '繁忙' } });
  await open('选择地址');
  await sheet.getByText('繁忙').waitFor();
  await sheet.getByRole('button', { name: '重试' }).tap();
  await sheet.getByText('林国栋').tap();
  await closed();
  expect(await chosen()).toBe('威海市环翠区海滨中路57号威海公园5栋101');

  await open('选择地址');
  await sheet.getByRole('button', { name: '林国栋', pressed: true }).waitFor();
  expect(await sheet.getByRole('button', { pressed: true }).count()).toBe(1);
  await page.goBack();
  await closed();
  expect(await chosen()).toBe('威海市环翠区海滨中路57号威海公园5栋101');
});

test('on a small screen, the list of a sheet shrinks and its button stays visible', async () => {
  const { page, sheet, open } = await openKit();
  await page.setViewportSize({ width: 320, height: 480 });
  await open('选择地址');
  const button = sheet.getByRole('button', { name: '新增地址' });
  await expect.poll(() => button.evaluate((box) => box.getBoundingClientRect().bottom)).toBeLessThan(480);
});

test('the friend sheet shows only the results of the last search, and nobody can be chosen twice', async () => {
  const { page, standIn, sheet, open, closed, chosen } = await openKit();
  await open('选择朋友');
  const search = sheet.getByRole('button', { name: '搜索' });
  const keyword = sheet.getByPlaceholder('请搜索关键字');
  await sheet.getByText('方老师').waitFor();

  const answerFirst = standIn.control.hold('im/friend/list');
  await keyword.fill('方老师');
  await search.tap();
  await keyword.fill('5027');
  await search.tap();
  await sheet.getByText('米粒').waitFor();
  const late = page.waitForResponse(/im\/friend\/list/);
  answerFirst();
  await (await late).finished();
  // Once this request is answered, the app has finished reacting to the one before.
  await page.evaluate(() => fetch('/').then((reply) => reply.text()));
  expect(await sheet.getByText('方老师').isVisible()).toBe(false);
  await sheet.getByText('米粒').tap();
  await closed();
  expect(await chosen()).toBe('@米粒');

  await open('选择朋友');
  expect(await sheet.getByRole('button', { name: '米粒' }).isDisabled()).toBe(true);
  await sheet.getByText('方老师').tap();
  await closed();
  expect(await chosen()).toBe('@米粒 @方老师');
});

test('a service time can be chosen by tap or keys and is remembered; a tap outside changes nothing', async () => {
  const { page, sheet, open, closed, chosen } = await openKit();
  await open('选择服务时间');
  await sheet.getByRole('radio', { name: '明天' }).tap();
  await sheet.getByRole('radio', { name: '9:30' }).tap();
  await page.keyboard.press('ArrowRight');
  await sheet.getByRole('button', { name: '确定' }).tap();
  await closed();
  const first = await chosen();
  expect(first).toMatch(/^\d+月\d+日 10:00$/);

  await open('选择服务时间');
  expect(await sheet.getByRole('radio', { name: '明天' }).isChecked()).toBe(true);
  expect(await sheet.getByRole('radio', { name: '10:00' }).isChecked()).toBe(true);
  await sheet.getByRole('radio', { name: '18:30' }).tap();
  await page.touchscreen.tap(180, 60);
  await closed();
  expect(await chosen()).toBe(first);
});

test('a message is kept when it is cancelled or refused, and a double tap sends it once', async () => {
  const { page, sheet } = await openKit();
  const write = page.getByRole('button', { name: '我要留言…' });
  const field = sheet.getByPlaceholder('我要留言…');
  const send = sheet.getByRole('button', { name: '发送' });
  await write.tap();
  await send.tap();
  await expectMessage(page, '请输入留言内容');
  await field.fill('这里有广告');
  await sheet.getByRole('button', { name: '取消' }).tap();

  await page.getByRole('button', { name: '这里有广告' }).tap();
  await send.tap();
  await expectMessage(page, '留言含有不当内容');
  expect(await field.inputValue()).toBe('这里有广告');

  await field.fill('车还在吗？');
  await send.dblclick();
  expect(await field.isEditable()).toBe(false);
  await sheet.waitFor({ state: 'detached' });
  await write.waitFor();
  expect(await page.getByText('车还在吗？').count()).toBe(1);
});
