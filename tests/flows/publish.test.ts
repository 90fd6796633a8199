import { copyFileSync, mkdtempSync, renameSync, truncateSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { drawMap } from '../../server/map_picture.ts';
import { listingsOf } from '../../server/shared/listings.ts';
import { postsOf } from '../../server/shared/posts.ts';
import { openApp, withBrowser } from './app.ts';

withBrowser('--use-fake-ui-for-media-stream', '--use-fake-device-for-media-stream');

const png = (name: string) => ({
  name,
  mimeType: 'image/png',
  buffer: drawMap({ latitude: 37.5, longitude: 122.1, width: 60, height: 40, zoom: 16 }),
});

async function chooseCategory(page: Page) {
  await page.getByRole('button', { name: '内容分类' }).tap();
  await page.getByRole('button', { name: '生活体验' }).tap();
  await page.getByRole('button', { name: '确定' }).tap();
}

test('a post of pictures: one says what is missing, mentions a friend, publishes it once, and a neighbour finds it', async () => {
  const { page, standIn, screen } = await openApp({ as: '13800138000', at: '/release/home' });
  await page.getByRole('button', { name: '创意图文' }).tap();
  const form = screen('/release/imgt');
  const publish = form.getByRole('button', { name: '发布' });
  await publish.tap();
  await page.getByText('请上传图片').waitFor();
  const chooser = page.waitForEvent('filechooser');
  await form.getByRole('button', { name: '添加图片' }).tap();
  await (await chooser).setFiles([png('a.png'), png('b.png')]);

  const text = form.getByRole('textbox');
  await text.fill('银杏黄了 #秋天');
  await text.press('@');
  await page.getByRole('dialog').getByRole('button', { name: '方老师' }).tap();
  await form.getByRole('button', { name: '移除@方老师' }).waitFor();
  expect(await text.inputValue()).toBe('银杏黄了 #秋天');
  await chooseCategory(page);

  standIn.control.next('community/posts', { envelope: { code: 500, msg: '内容含有敏感词' } });
  await publish.tap();
  await page.getByText('内容含有敏感词').waitFor();
  // The server has it, but its answer gets lost.
  standIn.control.next('community/posts', { lose: true });
  await publish.tap();
  await page.getByText('发布成功').waitFor();
  await screen('/release/home').waitFor();
  expect(standIn.control.to('community/posts').filter(({ method }) => method === 'POST')).toHaveLength(2);
  expect(standIn.control.to('community/posts').at(-1)?.body.description).not.toContain('13500135003');

  const neighbour = await openApp({ as: '13900139000', at: '/square/home' });
  await neighbour.page.getByText('图文', { exact: true }).tap();
  await neighbour.page.getByText('银杏黄了').first().tap();
  const post = neighbour.screen('/imgt/detail');
  await post.getByRole('button', { name: '@方老师' }).waitFor();
  await post.getByRole('button', { name: '查看第2张图片' }).tap();
  const pictures = neighbour.screen('/square/imgt/imgd');
  await pictures.getByRole('button', { name: '加油鸭' }).tap();
  await neighbour.page.getByRole('button', { name: '发送' }).tap();
  await neighbour.page.getByText('评论成功').waitFor();
  await pictures.getByRole('button', { name: '返回' }).tap();
  await post.getByRole('article').getByText('加油鸭').waitFor();
});

test('whoever leaves while the pictures are on their way has published nothing', async () => {
  const { page, standIn, screen } = await openApp({ as: '13800138000', at: '/release/imgt' });
  const form = screen('/release/imgt');
  standIn.control.next('file/uploadFiles', { delay: 8000 });
  const chooser = page.waitForEvent('filechooser');
  await form.getByRole('button', { name: '添加图片' }).tap();
  await (await chooser).setFiles([png('a.png')]);
  await form.getByRole('textbox').fill('还没想好');
  await chooseCategory(page);
  const uploaded = page.waitForResponse(/uploadFiles/);
  await form.getByRole('button', { name: '发布' }).tap();
  await form.getByRole('button', { name: '返回' }).tap();
  await page.getByRole('button', { name: '离开' }).tap();
  await (await uploaded).finished();
  await screen('/main/tab').waitFor();
  expect(standIn.control.to('community/posts')).toEqual([]);
});

test('a used thing: offered once, found and asked about by a neighbour, changed by its owner', async () => {
  const { page, standIn, screen } = await openApp({ as: '13800138000', at: '/release/secondh' });
  const form = screen('/release/secondh');
  const publish = form.getByRole('button', { name: '发布' });
  const chooser = page.waitForEvent('filechooser');
  await form.getByRole('button', { name: '添加图片' }).tap();
  await (await chooser).setFiles([png('a.png')]);
  await form.getByPlaceholder('描述一下具体信息～').fill('儿童滑板车，轮子会发光，可以到楼下试滑两圈');
  // A look at another form loses nothing.
  await form.getByRole('button', { name: '发零工' }).tap();
  await screen('/release/employment').getByRole('button', { name: '发闲置' }).tap();
  await form.getByRole('button', { name: '分类/品牌/成色/等' }).tap();
  await form.getByLabel('分类').fill('母婴玩具');
  await form.getByLabel('品牌').fill('迪卡侬');
  await form.getByRole('button', { name: '几乎全新' }).tap();
  await publish.tap();
  await page.getByText('提示请输入价格').waitFor();
  await form.getByRole('button', { name: '价格' }).tap();
  await page.getByLabel('销售价').fill('88.5');
  await page.getByRole('button', { name: '确定' }).tap();
  await page.getByText('请输入原价').waitFor();
  await page.getByLabel('原价').fill('299');
  await page.getByRole('button', { name: '确定' }).tap();
  await form.getByRole('button', { name: /所在位置/ }).tap();
  await page.getByPlaceholder('请搜索关键字').fill('威海公园');
  await page.getByPlaceholder('请搜索关键字').press('Enter');
  await page.getByRole('button', { name: /威海公园/ }).tap();
  // The app is closed before the answer comes.
  const sent = () => standIn.control.to('community/secondHandItem').filter(({ method }) => method !== 'GET');
  standIn.control.next('community/secondHandItem', { delay: 1000 });
  await publish.tap();
  await expect.poll(() => sent().length).toBe(1);
  await page.reload();
  await expect
    .poll(() => listingsOf(standIn.world).some(({ text }) => text.includes('轮子会发光')))
    .toBe(true);
  await screen('/main/tab').waitFor();
  await page.evaluate("void nav.push('/release/secondh')");
  await page.getByText('上次没有发布的内容已恢复').waitFor();
  await form.getByRole('button', { name: /威海公园/ }).waitFor();
  await publish.tap();
  await screen('/secondh/home').getByText('儿童滑板车').waitFor();
  expect(sent()).toHaveLength(1);
  expect(sent()[0]?.body).toMatchObject({ price: 88.5, tradeMode: 2 });

  const neighbour = await openApp({ as: '13900139000', at: '/secondh/home' });
  const list = neighbour.screen('/secondh/home');
  await list.getByRole('button', { name: '搜索' }).tap();
  await list.getByPlaceholder('搜索二手闲置').fill(' 滑板车 ');
  await list.getByPlaceholder('搜索二手闲置').press('Enter');
  await expect.poll(() => list.getByRole('article').count()).toBe(1);
  await list.getByRole('button', { name: /滑板车/ }).tap();
  const thing = neighbour.screen('/square/secondh/detail');
  await thing.getByText('母婴玩具').waitFor();
  await thing.getByRole('button', { name: '我要留言…' }).tap();
  await neighbour.page.getByPlaceholder('我要留言…').fill('多高的孩子能骑？');
  await neighbour.page.getByRole('button', { name: '发送' }).tap();
  await thing.getByText('留言(1)').waitFor();

  await page.evaluate("void nav.push('/mine/publish')");
  await screen('/mine/publish').getByRole('button', { name: '编辑' }).first().tap();
  await form.getByRole('button', { name: '分类/品牌/成色/等' }).tap();
  await form.getByLabel('品牌').fill('小龙哈彼');
  await form.getByRole('button', { name: /所在位置/ }).tap();
  await page.getByRole('button', { name: '不展示位置' }).tap();
  await publish.tap();
  await screen('/mine/publish').waitFor();
  const { body, method } = sent().at(-1) ?? {};
  expect(method).toBe('PUT');
  expect(body).toMatchObject({
    brand: '小龙哈彼',
    price: 88.5,
    poiName: '',
    address: '',
    latitude: 0,
    longitude: 0,
  });
});

test('a film from the album: sent once with real progress, and published with a cover', async () => {
  const { page, standIn, screen } = await openApp({ as: '13800138000', at: '/square/camera/video' });
  const choose = async (path: string) => {
    const chooser = page.waitForEvent('filechooser');
    await page.getByRole('button', { name: '相册' }).tap();
    await (await chooser).setFiles(path);
  };
  const large = join(mkdtempSync(join(tmpdir(), 'film-')), 'large.mp4');
  writeFileSync(large, '');
  truncateSync(large, 50 * 1024 * 1024 + 1);
  await choose(large);
  await page.getByText('视频不能超过50MB，请重新选择').waitFor();
  await screen('/square/camera/video').waitFor();
  await choose('server/assets/videos/tea-time.mp4');
  await page.getByRole('button', { name: '下一步' }).tap();
  const form = screen('/square/release/video');
  await form.getByRole('textbox').fill('午后泡一壶茶');
  await chooseCategory(page);

  standIn.control.next('file/uploadVideo', { delay: 1500 });
  standIn.control.next('community/posts', { envelope: { code: 500, msg: '繁忙' } });
  await form.getByRole('button', { name: '发布' }).tap();
  await page.getByText('服务器处理中，请稍候').waitFor();
  await page.getByText('繁忙').waitFor();
  await form.getByRole('button', { name: '发布' }).tap();
  await page.getByText('发布成功').waitFor();
  expect(standIn.control.to('file/uploadVideo')).toHaveLength(1);
  const { mediaUrl, coverUrl } = standIn.control.to('community/posts').at(-1)?.body ?? {};
  const cover = await fetch(String(coverUrl));
  expect([cover.headers.get('content-type'), String(mediaUrl).endsWith('.mp4')]).toEqual([
    'image/jpeg',
    true,
  ]);
  expect((await cover.arrayBuffer()).byteLength).toBeGreaterThan(5000);
});

test('a film whose publication the phone has cut short is neither sent nor published again', async () => {
  const { page, standIn, screen } = await openApp({ as: '13800138000', at: '/square/camera/video' });
  const form = screen('/square/release/video');
  const choose = async () => {
    const chooser = page.waitForEvent('filechooser');
    await page.getByRole('button', { name: '相册' }).tap();
    await (await chooser).setFiles('server/assets/videos/tea-time.mp4');
    await page.getByRole('button', { name: '下一步' }).tap();
    await form.waitFor();
  };
  const published = () => standIn.control.to('community/posts').filter(({ method }) => method === 'POST');
  await choose();
  await form.getByRole('textbox').fill('午后泡一壶茶');
  await chooseCategory(page);
  standIn.control.next('community/posts', { delay: 1000 });
  await form.getByRole('button', { name: '发布' }).tap();
  await expect.poll(() => published().length).toBe(1);
  await page.reload();
  await expect
    .poll(() => postsOf(standIn.world).some(({ text }) => text.includes('午后泡一壶茶')))
    .toBe(true);
  await screen('/main/tab').waitFor();
  await page.evaluate("void nav.push('/square/camera/video')");
  await choose();
  await page.getByText('上次没有发布的内容已恢复').waitFor();
  await form.getByRole('button', { name: '发布' }).tap();
  await page.getByText('发布成功').waitFor();
  expect([published().length, standIn.control.to('file/uploadVideo').length]).toEqual([1, 1]);
});

test('a film that phones like this one can not decode is made anew; one that was deleted meanwhile is not sent', async () => {
  const { page, standIn, screen } = await openApp({ as: '13800138000', at: '/square/camera/video' });
  const film = join(mkdtempSync(join(tmpdir(), 'film-')), 'hevc.mp4');
  copyFileSync('tests/flows/hevc.mp4', film);
  const chooser = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: '相册' }).tap();
  await (await chooser).setFiles(film);
  await page.getByRole('button', { name: '下一步' }).tap();
  const form = screen('/square/release/video');
  await form.getByRole('textbox').fill('阳台上的新花');
  await chooseCategory(page);
  renameSync(film, `${film}.away`);
  await form.getByRole('button', { name: '发布' }).tap();
  await page.getByText('视频文件不存在').waitFor();
  renameSync(`${film}.away`, film);
  await form.getByRole('button', { name: '发布' }).tap();
  await page.getByText('发布成功').waitFor({ timeout: 60_000 });
  const { mediaUrl } = standIn.control.to('community/posts').at(-1)?.body ?? {};
  const bytes = Buffer.from(await (await fetch(String(mediaUrl))).arrayBuffer()).toString('latin1');
  expect(['avc1', 'mp4a', 'hvc1'].map((codec) => bytes.includes(codec))).toEqual([true, true, false]);
});

test('a film made with the camera ends by itself, gets its look and music, also another one later, and plays on all phones', async () => {
  const { page, standIn, screen } = await openApp({ as: '13800138000', at: '/release/home' });
  await page.getByRole('button', { name: '秀刻视频' }).tap();
  await page.getByRole('button', { name: '选择音乐' }).tap();
  await page.getByRole('button', { name: /^小狗下楼啦/ }).tap();
  await page.getByRole('button', { name: '复古' }).tap();
  await page.getByRole('button', { name: '开始录制' }).tap();
  await page.getByRole('button', { name: '停止录制' }).waitFor();
  await page.getByRole('button', { name: '上一步' }).waitFor({ timeout: 60_000 });
  await page.getByRole('button', { name: '小狗下楼啦' }).tap();
  await page.getByRole('button', { name: '剪辑路灯一盏一盏亮' }).tap();
  await page.getByRole('slider', { name: '结束' }).fill('22');
  await page.getByRole('slider', { name: '开始' }).fill('20');
  await page.getByText('已选2秒').waitFor();
  await page.getByRole('button', { name: '完成' }).tap();
  await page.getByRole('button', { name: '路灯一盏一盏亮 2s' }).waitFor({ timeout: 60_000 });
  await page.getByRole('button', { name: '下一步' }).tap();
  const form = screen('/square/release/video');
  await form.getByRole('textbox').fill('楼下的晚霞');
  await chooseCategory(page);
  await form.getByRole('button', { name: '发布' }).tap();
  await screen('/release/home').waitFor();
  const film = await fetch(String(standIn.control.to('community/posts').at(-1)?.body.mediaUrl));
  const file = Buffer.from(await film.arrayBuffer());
  const bytes = file.toString('latin1');
  // The music was made at this rate; the microphone hears at another.
  expect(file.readUInt16BE(file.indexOf('mp4a') + 28)).toBe(44_100);
  // Only FFmpeg signs its films like that.
  expect(bytes).toContain('x264');
  expect(['avc1', 'mp4a', 'Opus'].map((codec) => bytes.includes(codec))).toEqual([true, true, false]);
});

test('several pictures of the album become one film, three seconds each', async () => {
  const { page, screen } = await openApp({ as: '13800138000', at: '/square/camera/video' });
  const chooser = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: '相册' }).tap();
  await (await chooser).setFiles([png('a.png'), png('b.png')]);
  await screen('/album/img').getByRole('button', { name: '下一步' }).tap();
  const preview = screen('/album/video');
  await preview.getByRole('button', { name: '下一步' }).waitFor({ timeout: 90_000 });
  const seconds = () => preview.locator('video').evaluate((video: HTMLVideoElement) => video.duration);
  await expect.poll(seconds).toBeCloseTo(6, 0);
});

test('a job of a kind of its own still names it when it is changed', async () => {
  const { page } = await openApp({ as: '13800138000', at: '/release/home' });
  await page.evaluate("void nav.push('/release/employment', { item: { id: 7, jobType: '修纱窗' } })");
  await page.getByRole('button', { name: '服务范围/技能/经验/等' }).tap();
  await expect.poll(() => page.getByLabel('其他').inputValue()).toBe('修纱窗');
});
