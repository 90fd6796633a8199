import sharp from 'sharp';
import { expect, test } from 'vitest';
import { QrMatrix } from '../../src/app/core/widgets/qr_matrix.ts';
import { xiaoman, zhou } from '../residents.ts';
import { chooseFiles, expectMessage, openApp, openPage, withBrowser } from './app.ts';
import { cameraThatSees } from './camera_film.ts';
import { phoneShell } from './phone_shell.ts';

withBrowser(...cameraThatSees(zhou));

test('the camera works once it is allowed, reads a code once, takes photos, and stops out of view', async () => {
  const { page, screen } = await openApp({ as: xiaoman, at: '/kit' });
  const kit = screen('/kit');
  const codes = page.getByLabel('扫码结果');
  const picture = page.locator('video');
  // The resident refuses the camera at first.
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
  await expect.poll(() => codes.innerText()).toBe(zhou);

  await page.getByRole('button', { name: '拍照' }).tap();
  const photo = page.getByRole('img', { name: '照片' });
  await expect.poll(() => photo.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(640);

  // Slow phones can be busy for seconds.
  await page.evaluate(() => {
    for (const end = Date.now() + 2500; Date.now() < end; );
  });
  await page.waitForTimeout(1000);
  expect(await codes.innerText()).toBe(zhou);

  const track = await picture.evaluateHandle(
    (video: HTMLVideoElement) => (video.srcObject as MediaStream).getTracks()[0],
  );
  await openPage(page, '/login');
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

test('the QR code in the middle of an album picture is read, and 未识别到二维码 shows when there is none', async () => {
  // Older web views only run WebAssembly in workers.
  const initScript = 'WebAssembly.compile = () => Promise.reject()';
  const { page } = await openApp({ as: xiaoman, at: '/kit', initScript, fault: /wasm|ArrayBuffer/ });
  const choose = (buffer: Buffer) =>
    chooseFiles(page.getByRole('button', { name: '相册识别' }), {
      name: 'code.png',
      mimeType: 'image/png',
      buffer,
    });
  const code = await page.getByRole('img', { name: '二维码' }).first().screenshot();
  const poster = sharp(code).resize(110).extend({ right: 970, bottom: 4690, background: 'white' });
  const { size, path } = QrMatrix.encode('in the middle') as QrMatrix;
  const middle = `<svg viewBox="0 0 ${size} ${size}" width="200" height="200"><path d="${path}"/></svg>`;
  // The code in the middle has a transparent ground.
  const doors = sharp(Buffer.from(middle))
    .extend({ top: 20, bottom: 20, left: 200, right: 200, background: 'white' })
    .composite([{ input: await sharp(code).resize(80).toBuffer(), left: 60, top: 60 }]);
  // Loading the code reader fails at first, also at its two automatic further tries.
  await page.route(/\.wasm$/, (route) => route.abort(), { times: 3 });
  await choose(code);
  await expectMessage(page, '操作失败，请重试');
  for (const [buffer, text] of [
    [await poster.toBuffer(), 'mine_1948327650219483137'],
    [await doors.toBuffer(), 'in the middle'],
    [await page.getByRole('button', { name: '打开相机' }).screenshot(), '未识别到二维码'],
  ] as const) {
    await choose(buffer);
    await expect.poll(() => page.getByLabel('扫码结果').innerText()).toContain(text);
  }
});

test('a scanned neighbour is shown, 重新扫码 scans again, and back leaves the page', async () => {
  const fault = /wasm|ArrayBuffer/;
  const { page, screen, standIn } = await openApp({ as: xiaoman, at: '/settings/center', fault });
  const scan = () => openPage(page, '/health/scan', { scanType: 'unified' });
  // Loading the code reader fails, also at its automatic second try.
  await page.route(/\.wasm$/, (route) => route.abort(), { times: 2 });
  await scan();
  await expectMessage(page, '暂时无法识别二维码，请返回后重试');
  await page.goBack();
  await screen('/settings/center').waitFor();
  await scan();
  const found = screen('/health/scan').getByText('周阿姨');
  await found.waitFor();
  const searches = standIn.control.requests.length;
  await page.getByRole('button', { name: '重新扫码' }).tap();
  await expect.poll(() => standIn.control.requests.length).toBeGreaterThan(searches);
  await found.waitFor();
  await page.goBack();
  await screen('/settings/center').waitFor();
});

test('the video camera asks for permission, records once it is allowed, and 翻转 needs a second camera', async () => {
  const { page, screen } = await openApp({ as: xiaoman, at: '/settings/center' });
  await page.evaluate(() => {
    const { mediaDevices, permissions } = navigator;
    const ask = mediaDevices.getUserMedia;
    const refuse = async () => Promise.reject(new DOMException('Permission denied', 'NotAllowedError'));
    mediaDevices.getUserMedia = refuse;
    permissions.query = async () => ({ state: 'prompt' }) as PermissionStatus;
    Object.assign(window, { allow: () => (mediaDevices.getUserMedia = ask) });
  });
  await openPage(page, '/square/camera/video');
  await page.getByText('“澄屿坊”请求访问您的相机和麦克风').waitFor();
  await page.getByRole('button', { name: '取消' }).tap();
  await page.getByText('请允许摄像头权限以显示实时画面').waitFor();
  await page.evaluate('allow()');
  await page.getByRole('button', { name: '开始录制' }).tap();
  await page.getByRole('button', { name: '停止录制' }).waitFor();
  await page.getByRole('button', { name: '上一步' }).tap({ timeout: 60_000 });
  const tracks = () =>
    screen('/square/camera/video')
      .locator('video')
      .evaluate((video: HTMLVideoElement) =>
        (video.srcObject as MediaStream).getTracks().map(({ id, kind }) => `${kind} ${id}`),
      );
  const before = await tracks();
  expect(before).toHaveLength(2);
  await page.getByRole('button', { name: '翻转' }).tap();
  // The app asked for the list of cameras before this call, so it has its answer, too.
  await page.evaluate(async () => void (await navigator.mediaDevices.enumerateDevices()));
  expect(await tracks()).toEqual(before);

  // With the front camera, sound is still recorded.
  await page.evaluate(() => {
    const { mediaDevices } = navigator;
    const [ask, list] = [mediaDevices.getUserMedia, mediaDevices.enumerateDevices];
    const front = { kind: 'videoinput', deviceId: 'front' } as MediaDeviceInfo;
    mediaDevices.enumerateDevices = async () => [...(await list.call(mediaDevices)), front];
    mediaDevices.getUserMedia = (wanted) => ask.call(mediaDevices, { audio: wanted?.audio, video: true });
  });
  await page.getByRole('button', { name: '翻转' }).tap();
  await expect.poll(tracks).not.toEqual(before);
  expect((await tracks()).map((track) => track.split(' ')[0])).toEqual(['audio', 'video']);
});

test('the camera opens when the phone allows it, even if the app has noted an earlier refusal', async () => {
  const refused = String(Date.now());
  const { page, screen } = await openApp({
    as: xiaoman,
    at: '/square/camera/video',
    preferences: {
      'permission_guard.request.camera': refused,
      'permission_guard.request.microphone': refused,
    },
    initScript: phoneShell(),
  });
  await screen('/square/camera/video').locator('video').waitFor();
  const marks = () =>
    page.evaluate(() => Object.keys(localStorage).filter((key) => /permission_guard/.test(key)));
  await expect.poll(marks).toEqual([]);
});
