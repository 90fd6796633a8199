import { expect, test } from 'vitest';
import { xiaoman } from '../residents.ts';
import { expectMessage, openApp, withBrowser } from './app.ts';
import { cameraThatSees } from './camera_film.ts';

// Grey squares, which are neither too dark nor too bright and don't move, so that the photo is taken.
withBrowser(...cameraThatSees((x, y) => ((x / 40 + y / 40) & 1 ? 100 : 160)));

test('a tongue that keeps still is photographed automatically, and again after a failure', async () => {
  const { page, screen, standIn } = await openApp({ as: xiaoman, at: '/health/self-exam' });
  await page.getByRole('button', { name: '中医舌诊' }).tap();
  const capture = screen('/health/self-exam/capture');
  // The first photo fails, and the camera goes on.
  await page.evaluate(() => {
    const { toBlob } = HTMLCanvasElement.prototype;
    HTMLCanvasElement.prototype.toBlob = function fail(done) {
      HTMLCanvasElement.prototype.toBlob = toBlob;
      done(null);
    };
  });
  await page.getByRole('button', { name: '继续' }).tap();
  await expectMessage(page, '拍照失败，请稍后重试');
  await capture.getByRole('img', { name: '拍摄的照片' }).waitFor();

  standIn.control.next('tcm/ai/assess/uploadTongueImage', { envelope: { code: 500, msg: '系统繁忙' } });
  await capture.getByRole('button', { name: '立即生成' }).tap();
  await expectMessage(page, '系统繁忙');
  // The server makes the report, but its response is lost. There must be only one report.
  standIn.control.next('tcm/ai/assess/uploadTongueImage', { loseResponse: true });
  await capture.getByRole('button', { name: '立即生成' }).tap();
  await capture.getByRole('button', { name: '查看报告' }).tap();
  await screen('/health/self-exam/records')
    .getByRole('button', { name: /中医舌诊报告/ })
    .tap();
  const report = screen('/health/self-exam/detail');
  await report.getByRole('tab', { name: '舌面识别' }).tap();
  await report.getByText('淡红').waitFor();
  expect(await report.getByText('林小满').count()).toBe(1);
});
