import { expect, test } from 'vitest';
import { openApp, withBrowser } from './app.ts';

withBrowser();

test('a web page inside the app runs its scripts, but can not take the place of the app', async () => {
  const { page, screen } = await openApp({ as: '13800138000' });
  await screen('/main/tab').waitFor();
  await page.route('https://shop.test/**', (route) =>
    route.fulfill({
      contentType: 'text/html; charset=utf-8',
      body: `<script>document.write('<a href="https://shop.test/trap" target="_top">领奖</a>')</script>`,
    }),
  );
  await page.evaluate(`void nav.push('/common/web', { url: 'https://shop.test/' })`);
  await page.frameLocator('iframe').getByText('领奖').tap();
  await page.waitForTimeout(500);
  expect(page.url()).not.toContain('shop.test');
  await screen('/common/web').getByLabel('返回').tap();
  await screen('/main/tab').waitFor();
});
