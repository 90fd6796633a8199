import { readFileSync } from 'node:fs';
import jsQR from 'jsqr';
import { expect, test } from 'vitest';
import { xiaoman } from '../residents.ts';
import { expectMessage, openApp, openTab, withBrowser } from './app.ts';

withBrowser();

test("a saved share card's QR code can be scanned, and sharing closes the sheet", async () => {
  const { page } = await openApp({ as: xiaoman, at: '/kit' });
  const section = page
    .locator('section')
    .filter({ has: page.getByRole('heading', { name: '二维码与分享' }) });
  await section.getByRole('button', { name: '分享' }).tap();

  const [download] = await Promise.all([page.waitForEvent('download'), page.getByText('保存本地').tap()]);
  expect(download.suggestedFilename()).toMatch(/^wechat_share_qr_\d{13}\.png$/);
  await expectMessage(page, '二维码已保存到本地');
  const png = readFileSync(await download.path()).toString('base64');
  const card = await page.evaluate(async (data) => {
    const image = new Image();
    image.src = `data:image/png;base64,${data}`;
    await image.decode();
    // Scanned at a third of its size, as large as the card is on the screen.
    const context = new OffscreenCanvas(230, 280).getContext('2d') as OffscreenCanvasRenderingContext2D;
    context.drawImage(image, 0, 0, 230, 280);
    const { data: pixels } = context.getImageData(0, 0, 230, 280);
    return { size: [image.width, image.height], pixels: Array.from(pixels) };
  }, png);
  expect(card.size).toEqual([690, 840]);
  expect(jsQR(new Uint8ClampedArray(card.pixels), 230, 280)?.data).toBe('velmora:///house/detail/42');

  await page.getByText('微信', { exact: true }).tap();
  await page.getByRole('button', { name: '发送', exact: true }).tap();
  await page.getByText('分享给好友').waitFor({ state: 'detached' });
});

test('the share button in the header shares a listing that loaded after the header', async () => {
  const { page } = await openApp({ as: xiaoman, at: '/kit' });
  await page.locator('header').getByRole('button', { name: '分享' }).tap();
  const [width, height] = [460, 560];
  const pixels = await page
    .getByRole('dialog')
    .getByRole('img', { name: '分享' })
    .evaluate(
      async (card, [width, height]) => {
        const image = new Image();
        image.src = `data:image/svg+xml,${encodeURIComponent(new XMLSerializer().serializeToString(card))}`;
        await image.decode();
        const canvas = new OffscreenCanvas(width, height).getContext(
          '2d',
        ) as OffscreenCanvasRenderingContext2D;
        canvas.drawImage(image, 0, 0, width, height);
        return [...canvas.getImageData(0, 0, width, height).data];
      },
      [width, height] as const,
    );
  const link = jsQR(Uint8ClampedArray.from(pixels), width, height)?.data;
  expect(link).toBe('velmora:///square/secondh/detail/42');
});

test("a shop's saved card has its photo on phones that draw an SVG without the pictures inside it", async () => {
  const drawWithoutPictures = () => {
    const src = Object.getOwnPropertyDescriptor(HTMLImageElement.prototype, 'src') as PropertyDescriptor;
    const set = function (this: HTMLImageElement, address: string) {
      src.set?.call(this, address.replace(/%3Cimage.+?%2F%3E/, ''));
    };
    Object.defineProperty(HTMLImageElement.prototype, 'src', { ...src, set });
  };
  const { page, screen } = await openApp({ as: xiaoman, initScript: `(${drawWithoutPictures})()` });
  await openTab(page, '本地商圈');
  await page.getByRole('button', { name: /招牌红烧牛肉面/ }).tap();
  await screen('/mall/group-detail').getByText('巷口面馆').first().tap();
  await screen('/mall/shop-detail').getByText('营业时间').waitFor();
  await screen('/mall/shop-detail').getByRole('button', { name: '分享' }).tap();
  const [download] = await Promise.all([page.waitForEvent('download'), page.getByText('保存到相册').tap()]);
  const png = readFileSync(await download.path()).toString('base64');
  const middle = await page.evaluate(async (data) => {
    const image = new Image();
    image.src = `data:image/png;base64,${data}`;
    await image.decode();
    const context = new OffscreenCanvas(1, 1).getContext('2d') as OffscreenCanvasRenderingContext2D;
    context.drawImage(image, -423, -546);
    return [...context.getImageData(0, 0, 1, 1).data];
  }, png);
  // The colour of the empty place.
  expect(middle).not.toEqual([229, 250, 252, 255]);
});
