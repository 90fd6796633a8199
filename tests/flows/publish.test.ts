import { expect, test } from 'vitest';
import { drawMap } from '../../server/map_picture.ts';
import { openApp, withBrowser } from './app.ts';

withBrowser();

const png = (name: string) => ({
  name,
  mimeType: 'image/png',
  buffer: drawMap({ latitude: 37.5, longitude: 122.1, width: 60, height: 40, zoom: 16 }),
});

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
  await form.getByRole('button', { name: '内容分类' }).tap();
  await page.getByRole('button', { name: '生活体验' }).tap();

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
