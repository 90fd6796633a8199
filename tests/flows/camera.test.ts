import { expect, test } from 'vitest';
import { openApp, withBrowser } from './app.ts';
import { cameraThatSees } from './camera_film.ts';

withBrowser(...cameraThatSees('cabin_A107'));

test('the camera: allowed later, reads a code once, rests out of view, and takes photos', async () => {
  const { page, screen } = await openApp({ as: '13800138000', at: '/kit' });
  const kit = screen('/kit');
  const codes = page.getByLabel('扫码结果');
  const picture = page.locator('video');
  // A resident who says no.
  await page.evaluate(() => {
    const { mediaDevices } = navigator;
    const ask = mediaDevices.getUserMedia;
    mediaDevices.getUserMedia = async () => {
      mediaDevices.getUserMedia = ask;
      throw new DOMException('Permission denied', 'NotAllowedError');
    };
  });
  await page.getByRole('button', { name: '打开相机' }).tap();
  await page.getByText('未获得相机权限').waitFor();
  await page.getByRole('alert').filter({ hasText: '相机' }).getByRole('button', { name: '重试' }).tap();
  await expect.poll(() => codes.innerText(), { timeout: 20_000 }).toBe('cabin_A107');

  await page.getByRole('button', { name: '拍照' }).tap();
  const photo = page.getByRole('img', { name: '照片' });
  await expect.poll(() => photo.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(640);

  await page.waitForTimeout(1000);
  expect(await codes.innerText()).toBe('cabin_A107');

  const track = await picture.evaluateHandle(
    (video: HTMLVideoElement) => (video.srcObject as MediaStream).getTracks()[0],
  );
  await page.evaluate(`void nav.push('/login')`);
  await screen('/login').waitFor();
  expect(await track.evaluate((lens) => lens?.readyState)).toBe('ended');
  await page.goBack();
  await kit.waitFor();
  await picture.waitFor();
  const leave = (isHidden: boolean) =>
    page.evaluate((hidden) => {
      Object.defineProperty(document, 'hidden', { value: hidden, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    }, isHidden);
  await leave(true);
  await picture.waitFor({ state: 'detached' });
  await leave(false);
  await picture.waitFor();
});

test('a code in a picture from the album', async () => {
  const { page } = await openApp({ as: '13800138000', at: '/kit' });
  const code = await page.getByRole('img', { name: '二维码' }).first().screenshot();
  for (const [buffer, text] of [
    [code, 'mine_1948327650219483137'],
    [await page.getByRole('button', { name: '打开相机' }).screenshot(), '未识别到二维码'],
  ] as const) {
    const chooser = page.waitForEvent('filechooser');
    await page.getByRole('button', { name: '相册识别' }).tap();
    await (await chooser).setFiles({ name: 'code.png', mimeType: 'image/png', buffer });
    await expect.poll(() => page.getByLabel('扫码结果').innerText()).toContain(text);
  }
});
