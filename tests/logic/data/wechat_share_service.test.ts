import { beforeEach, expect, test } from 'vitest';
import { fitThumbnail, WechatShareService } from '@/app/data/services/wechat_share_service';
import { ScriptedWechat } from '@/platform/scripted_payments';
import { settings } from '@/settings';
import { time } from '../time.ts';

let wechat: ScriptedWechat;
let share: WechatShareService;
const page = { url: 'https://shop.test/1', title: '苹果', description: '新到' };

beforeEach(() => {
  time.stop();
  settings.wechatAppId = 'wx0123456789abcdef';
  wechat = new ScriptedWechat('manual');
  share = new WechatShareService(wechat);
});

test('tells how a share ended', async () => {
  const shared = async (errCode?: number) => {
    const result = share.shareWebPage(page, 'chat');
    await time.advance(10);
    wechat.reply({ type: 'pay', errCode: -1, prepayId: 'other' });
    if (errCode !== undefined) wechat.reply({ type: 'share', errCode });
    await time.advance(30_000);
    return result;
  };
  expect(await shared(0)).toBe('sent');
  expect(await shared(-2)).toBe('canceledOrRejected');
  expect(await shared()).toBe('sent');
  wechat.opens = false;
  expect(await shared()).toBe('failed');
  wechat.installed = false;
  expect(await shared()).toBe('notInstalled');
  settings.wechatAppId = '';
  expect(await shared()).toBe('notConfigured');
  expect(wechat.shares).toHaveLength(4);
});

test('an image is shared as a file when it has a path', async () => {
  const image = new Uint8Array([1, 2]);
  share.shareImage(image, 'moments', { localImagePath: ' /tmp/code.png ' });
  share.shareImage(image, 'moments', { localImagePath: ' ' });
  await time.advance(10);
  expect(wechat.shares).toMatchObject([
    { content: { imagePath: '/tmp/code.png' }, thumbnail: image },
    { content: { image }, thumbnail: image },
  ]);
});

test('a thumbnail keeps the best size and quality that fits', async () => {
  /** The JPEG of this fake decoder has width × quality bytes. */
  const decode = async (bytes: Uint8Array) =>
    bytes[0] === 0
      ? undefined
      : { width: 1000, toJpeg: async (width: number, quality: number) => new Uint8Array(width * quality) };
  const small = new Uint8Array(32_768);
  expect(await fitThumbnail(small, decode)).toBe(small);
  expect(await fitThumbnail(new Uint8Array(32_769), decode)).toBeUndefined();
  expect(await fitThumbnail(new Uint8Array(32_769).fill(1), decode)).toHaveLength(1000 * 25);
});
