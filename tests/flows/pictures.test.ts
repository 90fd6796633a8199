import type { Locator } from 'playwright-core';
import sharp from 'sharp';
import { expect, test } from 'vitest';
import { drawMap } from '../../server/map_picture.ts';
import { xiaoman } from '../residents.ts';
import { chooseFiles, expectMessage, openApp, withBrowser } from './app.ts';
import { fingers } from './fingers.ts';
import { phoneShell } from './phone_shell.ts';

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
  const app = await openApp({ as: xiaoman, at: '/kit', reducedMotion: 'reduce' });
  const { page } = app;
  const choose = async (...files: { name: string; mimeType: string; buffer: Buffer }[]) => {
    await chooseFiles(page.getByRole('button', { name: '添加图片' }), files);
  };
  return {
    ...app,
    choose,
    /** Chooses a picture, and returns what the server gets. */
    async upload(file: Parameters<typeof choose>[0]) {
      const answer = page.waitForResponse('**/file/uploadFiles');
      await choose(file);
      const { data } = await (await answer).json();
      return Buffer.from(await (await fetch(data[0].url)).arrayBuffer());
    },
    picture: (nth: number) => page.getByRole('button', { name: `编辑第${nth}张图片` }),
  };
}

test('pictures in a form are scaled down, uploaded again after a failure, and can be removed', async () => {
  const { page, standIn, choose, picture } = await openForm();
  standIn.control.next('file/uploadFiles', { envelope: { code: 500, msg: '繁忙' } });
  await choose(
    { name: 'IMG_1.HEIC', mimeType: 'image/heic', buffer: heic },
    { name: 'broken.heic', mimeType: 'image/heic', buffer: heic.subarray(0, 300) },
    png('wide.png', 2600),
  );
  await expectMessage(page, '1张图片无法读取');
  const field = picture(1).locator('../..');
  await field.getByRole('button', { name: '重试' }).tap();
  await expect.poll(() => field.getByText(/重试|%/).count()).toBe(0);
  const width = (nth: number) =>
    picture(nth)
      .locator('img')
      .evaluate((image: HTMLImageElement) => image.decode().then(() => image.naturalWidth));
  expect([await width(2), await width(3)]).toEqual([64, 2048]);
  expect(standIn.control.requestsTo('file/uploadFiles')).toHaveLength(3);

  await page.getByRole('button', { name: '移除第2张图片' }).tap();
  standIn.control.next('file/uploadFiles', { loseRequest: true });
  await choose(png('again.png', 40));
  await field.getByRole('button', { name: '重试' }).waitFor();
  await page.getByRole('button', { name: '提交图片' }).tap();
  await expectMessage(page, '共3张图片');

  // A picture chosen offline is uploaded by itself once the phone is online again.
  await page.context().setOffline(true);
  await choose(png('lift.png', 40));
  await field.getByRole('button', { name: '重试' }).waitFor();
  await page.context().setOffline(false);
  await expect.poll(() => field.getByText(/重试|%/).count()).toBe(0);
});

test("before Android 13, pictures are chosen in the phone's own album", async () => {
  const { page } = await openApp({ as: xiaoman, at: '/kit', initScript: phoneShell() });
  await page.evaluate(() => {
    window.phone.answers['Device.getInfo'] = () => ({ androidSDKVersion: 31 });
  });
  await chooseFiles(page.getByRole('button', { name: '添加图片' }), png('lift.png', 40));
  await page.getByRole('button', { name: '编辑第1张图片' }).waitFor();
});

test.for([
  ['IMG_2.jpg', 'image/jpeg'],
  // Some apps save photos with a wrong name.
  ['IMG_2.png', 'image/png'],
] as const)('a photo is uploaded upright and without its location: %s', async ([name, mimeType]) => {
  const { upload } = await openForm();
  const photo = sharp(png('', 40).buffer).jpeg().withMetadata({ orientation: 6 });
  const buffer = await photo.withExifMerge({ IFD3: { GPSLatitude: '37/1 30/1 48/1' } }).toBuffer();
  expect((await sharp(buffer).metadata()).exif?.length).toBeGreaterThan(100);
  const sent = await upload({ name, mimeType, buffer });
  expect(await sharp(sent).metadata()).toMatchObject({ width: 30, height: 40 });
  expect((await sharp(sent).metadata()).exif).toBeUndefined();
});

test("a screenshot is uploaded unchanged, as its details don't tell a location", async () => {
  const { upload } = await openForm();
  const picture = sharp(png('', 40).buffer).withExif({ IFD2: { UserComment: 'Screenshot' } });
  const buffer = await picture.toBuffer();
  expect((await upload({ name: 'IMG_3.png', mimeType: 'image/png', buffer })).equals(buffer)).toBe(true);
});

/** The colour of a point of the picture; `x` and `y` are fractions of its width and height. */
const pointOf = (image: Locator, x: number, y: number) =>
  image.evaluate(
    async (shown: HTMLImageElement, [across, down]) => {
      await shown.decode();
      const { naturalWidth: width, naturalHeight: height } = shown;
      const context = new OffscreenCanvas(width, height).getContext('2d');
      context?.drawImage(shown, 0, 0);
      return [...(context?.getImageData(width * across, height * down, 1, 1).data ?? [])].slice(0, 3);
    },
    [x, y] as const,
  );

async function openEditor() {
  const form = await openForm();
  const { page, picture, standIn } = form;
  const image = picture(1).locator('img');
  const editor = page.getByRole('dialog');
  const shape = () =>
    image.evaluate(({ naturalWidth, naturalHeight }: HTMLImageElement) => naturalWidth / naturalHeight);
  // The pictures above it only get their height when they have loaded, and would move it away from the tap.
  const above = page.locator('section', { hasText: '图片与用户' });
  await above.scrollIntoViewIfNeeded();
  await expect.poll(() => above.locator('[data-state="loading"]').count()).toBe(0);
  await picture(1).scrollIntoViewIfNeeded();
  await expect.poll(shape).toBeCloseTo(4 / 3);
  const tap = (name: string) => editor.getByRole('button', { name, exact: true }).tap();
  const drag = async (from: Locator, x: number, y: number, toX: number, toY: number) => {
    const { width, height, ...box } = (await from.boundingBox()) as DOMRect;
    await page.mouse.move(box.x + width * x, box.y + height * y);
    await page.mouse.down();
    await page.mouse.move(box.x + width * toX, box.y + height * toY, { steps: 4 });
    await page.mouse.up();
  };
  const finish = async () => {
    const before = standIn.control.requestsTo('file/uploadFiles').length;
    await tap('完成');
    await editor.waitFor({ state: 'detached' });
    await expect.poll(() => standIn.control.requestsTo('file/uploadFiles').length).toBe(before + 1);
  };
  return { ...form, image, editor, shape, tap, drag, finish };
}

test('an uploaded picture can be cropped, rotated, mirrored and blurred, and cancelling changes nothing', async () => {
  const { page, picture, image, editor, shape, tap, drag, finish } = await openEditor();
  await picture(1).tap();
  const canvas = editor.getByRole('img', { name: '图片' });
  const corner = await editor.getByRole('button', { name: '左下角' }).boundingBox();
  // A finger that begins further left makes Androids go back.
  expect(corner?.x).toBeGreaterThan(24);
  await drag(canvas, 1, 1, 0.5, 1);
  await tap('旋转');
  await tap('撤销');
  await tap('旋转');
  await finish();
  // The picture was cropped to half its width, then rotated.
  await expect.poll(shape).toBeCloseTo(3 / 2, 0);

  const left = await pointOf(image, 0.02, 0.5);
  await picture(1).tap();
  await tap('翻转');
  await finish();
  await expect.poll(() => pointOf(image, 0.98, 0.5)).toEqual(left.map((part) => expect.closeTo(part, -1.5)));

  await picture(1).tap();
  await tap('16:9');
  await tap('取消');
  await page.getByRole('button', { name: '确定' }).tap();
  await editor.waitFor({ state: 'detached' });
  const sharp = await shape();
  expect(sharp).toBeCloseTo(3 / 2, 0);

  await picture(1).tap();
  await tap('模糊');
  await editor.getByRole('slider').press('End');
  await finish();
  await expect.poll(() => pointOf(image, 0.98, 0.5)).not.toEqual(left);
  expect(await shape()).toBe(sharp);
});

test('drawings, texts and filters are saved with the picture, and undone changes are not', async () => {
  const { page, picture, image, editor, tap, drag, finish } = await openEditor();
  await picture(1).tap();
  const canvas = editor.getByRole('img', { name: '图片' });
  const isDrawn = () =>
    canvas.evaluate(
      (shown: HTMLCanvasElement) => shown.getContext('2d')?.getImageData(9, 9, 1, 1).data[3] === 255,
    );
  for (const tool of ['滤镜', '裁剪', '滤镜']) {
    await tap(tool);
    expect(await isDrawn()).toBe(true);
  }
  await tap('黑白');
  await tap('画笔');
  await drag(canvas, 0.2, 0.9, 0.8, 0.9);
  await tap('文字');
  await page.getByRole('textbox', { name: '文字' }).fill('看这里');
  await page.getByRole('button', { name: '确定' }).tap();
  await tap('背景模式');
  await drag(canvas, 0.5, 0.4, 0.5, 0.1);
  await tap('表情');
  await tap('玫瑰');
  await tap('撤销');
  await finish();
  // The drawn line is #ff4f73, as exactly as a JPEG keeps it.
  const red = [255, 79, 115].map((part) => expect.closeTo(part, -1.5));
  expect(await pointOf(image, 0.5, 0.9)).toEqual(red);
  const [r = 0, g = 0, b = 0] = await pointOf(image, 0.5, 0.5);
  expect(Math.max(r, g, b) - Math.min(r, g, b)).toBeLessThan(8);
});

test('a full-screen picture can be enlarged fourfold with two fingers, and closed with a pull or a tap', async () => {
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
  // Sent all at once: if each waited for the last, a busy machine could turn the double tap into two single ones.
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
