import { expect, test } from 'vitest';
import { xiaoman } from '../residents.ts';
import { openApp, openTab, withBrowser } from './app.ts';

withBrowser();

test("a new resident sees the guide to the assistant's page only once", async () => {
  const { page, screen } = await openApp({
    as: xiaoman,
    preferences: { pet_manager_home_guide_completed_v1: 'false' },
  });
  await page.getByText('确认服务位置').waitFor();
  await page.getByText('下一步').tap();
  await page.getByText('宠物助手与我的聊天').waitFor();
  await page.getByText('上一步').tap();
  for (let step = 1; step < 5; step++) await page.getByText('下一步').tap();
  await page.getByText('5 / 5').waitFor();
  await page.getByText('完成', { exact: true }).tap();
  await page.getByText('重新查看').tap();
  await page.getByText('跳过').tap();
  await page.getByRole('button', { name: '开始使用' }).tap();
  await page.getByText('引导完成').waitFor({ state: 'detached' });

  await page.reload();
  await screen('/main/tab').waitFor();
  await page.waitForTimeout(1500);
  expect(await page.getByText('确认服务位置').count()).toBe(0);
});

test('after its guide, the page 健康 is scrolled back to the top', async () => {
  const { page, screen } = await openApp({
    as: xiaoman,
    preferences: { health_home_guide_completed_v1: 'false' },
  });
  const tabs = screen('/main/tab');
  await openTab(page, '健康');
  await page.getByText('1 / 9').waitFor();
  for (let step = 1; step < 9; step++) await page.getByText('下一步').tap();
  await page.getByText('完成', { exact: true }).tap();
  await page.getByRole('button', { name: '开始使用' }).tap();
  await expect.poll(async () => (await tabs.getByText('AI中医检测').boundingBox())?.y).toBeGreaterThan(40);
});
