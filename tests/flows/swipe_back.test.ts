import { expect, test } from 'vitest';
import { openApp, withBrowser } from './app.ts';

withBrowser();

test('a page follows the finger from the edge, also over a web page, and closes when let go far enough', async () => {
  const { page, screen } = await openApp({ preferences: { main_agreement: 'true' } });
  const phone = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...fingers: [x: number, y: number][]) =>
    phone.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: fingers.map(([x, y], id) => ({ x, y, id })),
    });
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
  // Let go in a flick, it would close.
  await new Promise((resolve) => setTimeout(resolve, 300));
  await touch('touchEnd');
  await expect.poll(left).toBe(0);

  await pull(260);
  await touch('touchEnd');
  await screen('/login').waitFor();
});
