import { expect, test } from 'vitest';
import { drawMap } from '../../server/map_picture.ts';
import { openApp, withBrowser } from './app.ts';
import { fingers } from './fingers.ts';

withBrowser();

/** An iPhone's picture of 64 x 48 pixels: red on the left, blue on the right. */
const heic = Buffer.from(
  'AAAAGGZ0eXBoZWljAAAAAG1pZjFoZWljAAABKm1ldGEAAAAAAAAAIWhkbHIAAAAAAAAAAHBpY3QAAAAAAAAAAAAAAAAAAAAADnBpdG0AAAAAAAEAAAAeaWxvYwAAAABEAAABAAEAAAABAAABSgAAACIAAAAjaWluZgAAAAAAAQAAABVpbmZlAgAAAAABAABodmMxAAAAAK5pcHJwAAAAkWlwY28AAAB1aHZjQwEBYAAAAJAAAAAAAB7wAPz9+PgAAA8DoAABABhAAQwB//8BYAAAAwCQAAADAAADAB6VmAmhAAEAKUIBAQFgAAADAJAAAAMAAAMAHqAggxZZWa5MrwFoCAAAAwAIAAADAMhAogABAAZEAcFz0IkAAAAUaXNwZQAAAAAAAABAAAAAMAAAABVpcG1hAAAAAAAAAAEAAQKBAgAAACptZGF0AAAAHigBrx2A8A4I/+OYP5S8LmphV/6mfjzMo/qeTA7bdw==',
  'base64',
);
const png = (name: string, width: number) => ({
  name,
  mimeType: 'image/png',
  buffer: drawMap({ latitude: 37.5, longitude: 122.1, width, height: 30, zoom: 16 }),
});

async function openForm() {
  const app = await openApp({ as: '13800138000', at: '/kit' });
  const { page } = app;
  const choose = async (...files: { name: string; mimeType: string; buffer: Buffer }[]) => {
    const chooser = page.waitForEvent('filechooser');
    await page.getByRole('button', { name: '添加图片' }).tap();
    await (await chooser).setFiles(files);
  };
  return {
    ...app,
    choose,
    picture: (nth: number) => page.getByRole('button', { name: `编辑第${nth}张图片` }),
  };
}

test('pictures of a form: made to fit, tried again after a failure, removed, and all there at the end', async () => {
  const { page, standIn, choose, picture } = await openForm();
  standIn.control.next('file/uploadFiles', { envelope: { code: 500, msg: '繁忙' } });
  await choose(
    { name: 'IMG_1.HEIC', mimeType: 'image/heic', buffer: heic },
    { name: 'broken.png', mimeType: 'image/png', buffer: Buffer.from('no picture') },
    png('wide.png', 2600),
  );
  await page.getByText('1张图片无法读取').waitFor();
  const field = picture(1).locator('../..');
  await field.getByRole('button', { name: '重试' }).tap();
  await expect.poll(() => field.getByText(/重试|%/).count()).toBe(0);
  const width = (nth: number) =>
    picture(nth)
      .locator('img')
      .evaluate((image: HTMLImageElement) => image.decode().then(() => image.naturalWidth));
  expect([await width(2), await width(3)]).toEqual([64, 2048]);
  expect(standIn.control.to('file/uploadFiles')).toHaveLength(3);

  await page.getByRole('button', { name: '移除第2张图片' }).tap();
  standIn.control.next('file/uploadFiles', { drop: true });
  await choose(png('again.png', 40));
  await field.getByRole('button', { name: '重试' }).waitFor();
  await page.getByRole('button', { name: '提交图片' }).tap();
  await page.getByText('共3张图片').waitFor();
});

test('a picture from the server is turned and cropped, and the new one takes its place', async () => {
  const { page, standIn, picture } = await openForm();
  const editor = page.getByRole('dialog');
  const size = () =>
    picture(1)
      .locator('img')
      .evaluate((image: HTMLImageElement) => image.naturalWidth / image.naturalHeight);
  await expect.poll(size).toBeCloseTo(4 / 3);
  await picture(1).tap();
  await editor.getByRole('button', { name: '旋转' }).tap();
  await editor.getByRole('button', { name: '完成' }).tap();
  await editor.waitFor({ state: 'detached' });
  await expect.poll(size).toBeCloseTo(3 / 4);
  await expect.poll(() => standIn.control.to('file/uploadFiles').length).toBe(1);

  await picture(1).tap();
  await editor.getByRole('button', { name: '16:9' }).tap();
  await editor.getByRole('button', { name: '取消' }).tap();
  await editor.waitFor({ state: 'detached' });
  expect(await size()).toBeCloseTo(3 / 4);
});

test('what is drawn and written on a picture stays on it', async () => {
  const { page, standIn, picture } = await openForm();
  const editor = page.getByRole('dialog').first();
  await picture(1).tap();
  await editor.getByRole('button', { name: '标注' }).tap();
  const { x, y, width, height } = (await editor.getByRole('img', { name: '画板' }).boundingBox()) as DOMRect;
  const middle = y + height / 2;
  await page.mouse.move(x + width * 0.2, middle);
  await page.mouse.down();
  await page.mouse.move(x + width * 0.8, middle, { steps: 4 });
  await page.mouse.up();
  await editor.getByRole('button', { name: '文字' }).tap();
  await page.getByRole('textbox').last().fill('看这里');
  await page.getByRole('button', { name: '确定' }).tap();
  await editor.getByRole('button', { name: '撤销' }).tap();
  await editor.getByRole('button', { name: '完成' }).tap();
  await expect.poll(() => standIn.control.to('file/uploadFiles').length).toBe(1);
  const colour = await picture(1)
    .locator('img')
    .evaluate(async (image: HTMLImageElement) => {
      await image.decode();
      const canvas = new OffscreenCanvas(image.naturalWidth, image.naturalHeight);
      const context = canvas.getContext('2d');
      context?.drawImage(image, 0, 0);
      return [...(context?.getImageData(canvas.width / 2, canvas.height / 2, 1, 1).data ?? [])];
    });
  // #ff4f73, as far as a JPEG keeps it.
  for (const [i, part] of [255, 79, 115].entries())
    expect(Math.abs((colour[i] ?? 0) - part)).toBeLessThan(20);
});

test('a picture over the whole screen: two fingers enlarge it fourfold, a pull or a tap closes it', async () => {
  const { page } = await openForm();
  const touch = await fingers(page);
  const pull = async (from: [number, number], by: [number, number]) => {
    await touch('touchStart', from);
    for (let i = 1; i <= 8; i++) await touch('touchMove', [from[0] + by[0] * i, from[1] + by[1] * i]);
    await touch('touchEnd');
  };
  const viewer = page.getByRole('dialog');
  const shown = viewer.getByRole('group', { name: /^第/ }).and(page.locator(':not([inert])'));
  const width = async () => Math.round((await shown.locator('img').boundingBox())?.width ?? 0);
  const open = async () => {
    await page.getByRole('button', { name: '查看大图' }).tap();
    await expect.poll(width).toBe(375);
    await page.locator('[data-moving]').waitFor({ state: 'detached' });
  };
  await open();
  expect(await shown.getAttribute('aria-label')).toBe('第2张，共3张');

  await touch('touchStart', [160, 400], [200, 400]);
  for (let i = 1; i <= 10; i++) await touch('touchMove', [160 - i * 12, 400], [200 + i * 12, 400]);
  await touch('touchEnd');
  await expect.poll(width).toBe(375 * 4);
  // All at once: with a wait in between, a busy machine makes single taps of a double one.
  await Promise.all([
    touch('touchStart', [180, 400]),
    touch('touchEnd'),
    touch('touchStart', [180, 400]),
    touch('touchEnd'),
  ]);
  await expect.poll(width).toBe(375);

  await pull([100, 400], [25, 0]);
  await expect.poll(() => shown.getAttribute('aria-label')).toBe('第1张，共3张');
  await pull([180, 300], [0, 25]);
  await viewer.waitFor({ state: 'detached' });

  await open();
  await page.touchscreen.tap(180, 400);
  await viewer.waitFor({ state: 'detached' });
});
