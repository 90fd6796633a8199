import { expect, test } from 'vitest';
import { listingsOf } from '../../server/shared/listings.ts';
import { xiaoman, zhou } from '../residents.ts';
import { chooseFiles, expectMessage, openApp, openPage, withBrowser } from './app.ts';
import { chooseCategory, png } from './posts.ts';

withBrowser();

test('a picture post with a mention is published once, and a neighbour can find and comment on it', async () => {
  const { page, standIn, screen } = await openApp({ as: xiaoman, at: '/release/home' });
  await page.getByRole('button', { name: '创意图文' }).tap();
  const form = screen('/release/imgt');
  const publish = form.getByRole('button', { name: '发布' });
  await publish.tap();
  await expectMessage(page, '请上传图片');
  await chooseFiles(form.getByRole('button', { name: '添加图片' }), [png('a.png'), png('b.png')]);

  const text = form.getByRole('textbox');
  await text.fill('银杏黄了 #秋天');
  await text.press('@');
  await page.getByRole('dialog').getByRole('button', { name: '方老师' }).tap();
  await form.getByRole('button', { name: '移除@方老师' }).waitFor();
  expect(await text.inputValue()).toBe('银杏黄了 #秋天');
  // The resident can go on writing at once.
  await expect.poll(() => text.evaluate((field) => field === document.activeElement)).toBe(true);
  await text.press('@');
  await page.getByRole('dialog').getByRole('button', { name: '米粒' }).tap();
  await form.getByRole('button', { name: '移除@米粒' }).waitFor();
  await chooseCategory(page);

  standIn.control.next('community/posts', { envelope: { code: 500, msg: '内容含有敏感词' } });
  await publish.tap();
  await expectMessage(page, '内容含有敏感词');
  // The server has it, but its answer gets lost.
  standIn.control.next('community/posts', { loseResponse: true });
  await publish.tap();
  await expectMessage(page, '发布成功');
  await screen('/release/home').waitFor();
  expect(
    standIn.control.requestsTo('community/posts').filter(({ method }) => method === 'POST'),
  ).toHaveLength(2);
  expect(standIn.control.requestsTo('community/posts').at(-1)?.body.description).not.toContain('13500135003');

  const neighbour = await openApp({ as: zhou, at: '/square/home' });
  await neighbour.page.getByText('图文', { exact: true }).tap();
  await neighbour.page.getByText('银杏黄了').first().tap();
  const post = neighbour.screen('/imgt/detail');
  await post.getByRole('button', { name: '@方老师' }).waitFor();
  await post.getByRole('button', { name: '查看第2张图片' }).tap();
  const pictures = neighbour.screen('/square/imgt/imgd');
  await pictures.getByRole('button', { name: '加油鸭' }).tap();
  await neighbour.page.getByRole('button', { name: '发送' }).tap();
  await expectMessage(neighbour.page, '评论成功');
  await pictures.getByRole('button', { name: '返回' }).tap();
  await post.getByRole('article').getByText('加油鸭').waitFor();
});

test('leaving while the pictures are uploading publishes nothing', async () => {
  const { page, standIn, screen } = await openApp({ as: xiaoman, at: '/release/imgt' });
  const form = screen('/release/imgt');
  const answer = standIn.control.hold('file/uploadFiles');
  await chooseFiles(form.getByRole('button', { name: '添加图片' }), [png('a.png')]);
  await form.getByRole('button', { name: 'AI优化' }).tap();
  await expectMessage(page, '图片正在上传');
  await form.getByRole('textbox').fill('还没想好');
  await chooseCategory(page);
  const uploaded = page.waitForResponse(/uploadFiles/);
  await form.getByRole('button', { name: '发布' }).tap();
  await form.getByRole('button', { name: '返回' }).tap();
  await page.getByRole('button', { name: '离开' }).tap();
  answer();
  await (await uploaded).finished();
  await screen('/main/tab').waitFor();
  expect(standIn.control.requestsTo('community/posts')).toEqual([]);
});

test('a second-hand item is published once, found and commented on by a neighbour, and edited', async () => {
  const { page, standIn, screen } = await openApp({ as: xiaoman, at: '/release/secondh' });
  const form = screen('/release/secondh');
  const publish = form.getByRole('button', { name: '发布' });
  await chooseFiles(form.getByRole('button', { name: '添加图片' }), [png('a.png')]);
  await form.getByPlaceholder('描述一下具体信息～').fill('儿童滑板车，轮子会发光，可以到楼下试滑两圈');
  // Switching to another form and back keeps the text.
  await form.getByRole('button', { name: '发零工' }).tap();
  await screen('/release/employment').getByRole('button', { name: '发闲置' }).tap();
  await form.getByRole('button', { name: '分类/品牌/成色/等' }).tap();
  await form.getByLabel('分类').fill('母婴玩具');
  await form.getByLabel('品牌').fill('迪卡侬');
  await form.getByRole('button', { name: '几乎全新' }).tap();
  await publish.tap();
  await expectMessage(page, '提示请输入价格');
  await form.getByRole('button', { name: '价格' }).tap();
  await page.getByLabel('销售价').fill('88.5');
  await page.getByRole('button', { name: '确定' }).tap();
  await expectMessage(page, '请输入原价');
  await page.getByLabel('原价').fill('299');
  await page.getByRole('button', { name: '确定' }).tap();
  await form.getByRole('button', { name: /所在位置/ }).tap();
  await page.getByPlaceholder('请搜索关键字').fill('威海公园');
  await page.getByPlaceholder('请搜索关键字').press('Enter');
  await page.getByRole('button', { name: /威海公园/ }).tap();
  // The app is closed before the answer comes.
  const sent = () =>
    standIn.control.requestsTo('community/secondHandItem').filter(({ method }) => method !== 'GET');
  const arrive = standIn.control.hold('community/secondHandItem');
  await publish.tap();
  await expect.poll(() => sent().length).toBe(1);
  await page.reload();
  arrive();
  await expect
    .poll(() => listingsOf(standIn.world).some(({ text }) => text.includes('轮子会发光')))
    .toBe(true);
  await screen('/main/tab').waitFor();
  await openPage(page, '/release/secondh');
  await expectMessage(page, '上次没有发布的内容已恢复');
  await form.getByRole('button', { name: /威海公园/ }).waitFor();
  await publish.tap();
  await screen('/secondh/home').getByText('儿童滑板车').waitFor();
  expect(sent()).toHaveLength(1);
  expect(sent()[0]?.body).toMatchObject({ price: 88.5, tradeMode: 2 });

  const neighbour = await openApp({ as: zhou, at: '/secondh/home' });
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

  await openPage(page, '/mine/publish');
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

test("a new job is shown as waiting for its review, also among the resident's publications", async () => {
  const { page, standIn, screen } = await openApp({ as: xiaoman, at: '/release/employment' });
  standIn.control.reviewsJobs = true;
  const form = screen('/release/employment');
  await chooseFiles(form.getByRole('button', { name: '添加图片' }), [png('a.png')]);
  await form.getByPlaceholder('描述一下服务具体信息～').fill('上门修纱窗，当天换好');
  await form.getByRole('button', { name: '服务范围/技能/经验/等' }).tap();
  await form.getByLabel('其他').fill('修纱窗');
  for (const name of ['5-10年', '高中']) await form.getByRole('button', { name }).tap();
  await form.getByLabel('年龄').fill('45');
  await form.getByRole('button', { name: '价格' }).tap();
  await page.getByRole('textbox', { name: '元' }).fill('80');
  await page.getByRole('button', { name: '确定' }).tap();
  await form.getByRole('button', { name: '发布' }).tap();
  await expectMessage(page, '发布成功，审核通过后邻居可见');
  await screen('/employment/home').waitFor();
  await openPage(page, '/release/employment');
  await expect.poll(() => form.getByPlaceholder('描述一下服务具体信息～').inputValue()).toBe('');

  await openPage(page, '/mine/publish');
  await page.getByRole('tab', { name: '灵活用工' }).tap();
  await page
    .getByRole('article', { name: /修纱窗/ })
    .getByText('审核中')
    .waitFor();
});

test('a job of a custom type still has it when it is edited', async () => {
  const { page } = await openApp({ as: xiaoman, at: '/release/home' });
  await openPage(page, '/release/employment', { item: { id: 7, jobType: '修纱窗' } });
  await page.getByRole('button', { name: '服务范围/技能/经验/等' }).tap();
  await expect.poll(() => page.getByLabel('其他').inputValue()).toBe('修纱窗');
});
