/*
 * Operates the samples on the `/kit` page as a resident would and checks how text fields, option
 * lists, pictures and the follow button react. Text that depends on an input method goes through
 * `compose`, which types into whichever field has the focus, so the tests fill or focus a field
 * before calling it. Fields are often read after `blur`, when their text has been tidied up. The
 * test of the follow button also controls when and how the server answers, to put answers in an
 * awkward order.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { xiaoman } from '../residents.ts';
import { expectMessage, openApp, withBrowser } from './app.ts';

withBrowser();

const openKit = () => openApp({ as: xiaoman, at: '/kit' });

/** Types letters with an input method, then chooses characters for them. Returns the field's text in between. */
async function compose(page: Page, letters: string, characters: string) {
  // `fill` sets a value without any composition, so the input method is imitated through
  // Chromium's DevTools protocol.
  const keyboard = await page.context().newCDPSession(page);
  const at = letters.length;
  // Leaves the letters unconfirmed with the cursor behind them. The later `insertText` replaces
  // them with the chosen characters and ends the composition.
  await keyboard.send('Input.imeSetComposition', { text: letters, selectionStart: at, selectionEnd: at });
  const composing = await page.evaluate(() => (document.activeElement as HTMLInputElement).value);
  await keyboard.send('Input.insertText', { text: characters });
  return composing;
}

test('a length limit only applies once the input method has finished', async () => {
  const { page } = await openKit();
  const name = page.getByLabel('姓名');
  await name.fill('欧阳');
  // The limit is 5 characters. During composition the field holds 2 + 10 = 12 and must not be cut,
  // or the input method would lose its letters. Afterwards 欧阳娜娜阿姨 has 6, so 姨 is dropped.
  expect(await compose(page, "na'na'a'yi", '娜娜阿姨')).toBe("欧阳na'na'a'yi");
  expect(await name.inputValue()).toBe('欧阳娜娜阿');

  // On iPhones, letters for which no characters are chosen come with invisible spaces.
  await name.fill('');
  await compose(page, 'na', 'n\u2006a');
  await name.blur();
  expect(await name.inputValue()).toBe('na');
});

test('a name that was dictated to the keyboard loses its full stop', async () => {
  const { page } = await openKit();
  const name = page.getByLabel('姓名');
  await name.fill('');
  await compose(page, '王秀兰', '王秀兰。');
  await name.blur();
  expect(await name.inputValue()).toBe('王秀兰');
});

test('fields for numbers take full-width digits, copied prices and whole messages', async () => {
  const { page } = await openKit();
  // In the price, the currency sign and the comma go, 。 becomes the decimal point and ５ an
  // ordinary digit. 负1 stays as it is rather than turning into a price of 1. From the message only
  // the code is taken, joined across its space, without the 5 of 5分钟.
  for (const [field, typed, accepted] of [
    ['价格', '￥1,280。５', '1280.5'],
    ['价格', '负1', '负1'],
    ['验证码', '【澄屿坊】验证码１２３ 456，5分钟内有效', '123456'],
  ] as const) {
    // Empties the field, as two rows use 价格, and gives it the focus that `compose` needs.
    await page.getByLabel(field).fill('');
    await compose(page, 'yi', typed);
    expect(await page.getByLabel(field).inputValue()).toBe(accepted);
  }
});

test('no button cuts off its text', async () => {
  const { page } = await openKit();
  const words = await page
    .locator('.btn > span')
    .evaluateAll((all) =>
      all.map((one) => ({ text: one.textContent, isCut: one.scrollWidth > one.clientWidth })),
    );
  // Without this check the test would also pass if the selector matched no button at all.
  expect(words.length).toBeGreaterThan(0);
  expect(words.filter(({ isCut }) => isCut)).toEqual([]);
});

test('a cropped picture shows its middle, not its upper part', async () => {
  const { page } = await openKit();
  const picture = page.locator('section', { hasText: '图片与用户' }).locator('img[src*="fresh-fruit"]');
  await picture.scrollIntoViewIfNeeded();
  await expect.poll(() => picture.evaluate((img) => img.parentElement?.dataset.state)).toBe('shown');
  const heights = (img: Element) => [img.clientHeight, img.parentElement?.clientHeight];
  const [own, box] = await picture.evaluate(heights);
  // An image taller than its box would overflow it and show only its top. With equal heights, the
  // cropping happens inside the image.
  expect(own).toBe(box);

  // An upright photo of a person stays round.
  const photo = { path: 'server/assets/videos/first-snow.webp' };
  // Has to be in place before 换人 loads the next avatar.
  await page.route('**/files/avatars/*', (route) => route.fulfill(photo));
  await page.getByText('换人').tap();
  const face = page.locator('section', { hasText: '图片与用户' }).getByLabel('的主页').locator('img').first();
  await face.scrollIntoViewIfNeeded();
  // The height of the substituted photo proves that it has loaded and that the previous avatar
  // isn't being measured.
  await expect.poll(() => face.evaluate((img: HTMLImageElement) => img.naturalHeight)).toBe(960);
  const [side, round] = await face.evaluate(heights);
  expect(side).toBe(round);
});

test('a typed answer replaces the selected option, and selecting an option clears the typed answer', async () => {
  const { page } = await openKit();
  const chosen = page.getByText(/^成色：/);
  const chip = page.getByRole('button', { name: '轻微使用痕迹' });
  await page.getByText('分类/品牌/成色/等').tap();
  await chip.tap();
  const other = page.getByLabel('其他');
  // A blank answer doesn't count as typed, so the option stays selected.
  await other.fill(' ');
  expect(await chosen.innerText()).toBe('成色：轻微使用痕迹');
  await other.fill('九成新');
  expect(await chosen.innerText()).toBe('成色：九成新');
  expect(await chip.getAttribute('aria-pressed')).toBe('false');
  await other.fill('');
  expect(await chosen.innerText()).toBe('成色：');
  await other.fill('旧');
  await chip.tap();
  expect(await chosen.innerText()).toBe('成色：轻微使用痕迹');
  expect(await other.inputValue()).toBe('');
});

test('a double tap follows once, a failure changes nothing, and a late answer affects nobody else', async () => {
  const { page, standIn } = await openKit();
  const { control } = standIn;
  const next = page.getByText('换人');
  const button = next.locator('xpath=preceding-sibling::div[1]').getByRole('button');
  // Kept as strings: the second id has 19 digits, more than a JavaScript number can hold exactly.
  const [chenId, zhouId] = ['1003', '1948327650219483137'];

  control.next(`im/myFriend/follow/${chenId}`, { envelope: { code: 500, msg: '繁忙' } });
  await button.tap();
  await expectMessage(page, '操作失败，请稍后重试');
  expect(await button.innerText()).toBe('+ 关注');

  // Holds the answer back so that both taps of the double tap fall into the same pending request.
  const follow = control.hold(`im/myFriend/follow/${chenId}`);
  await button.dblclick();
  follow();
  await expectMessage(page, '关注成功');
  expect(await button.innerText()).toBe('Hi');
  // One request is the failed attempt above, the other is the double tap.
  expect(control.requestsTo(`im/myFriend/follow/${chenId}`)).toHaveLength(2);

  // The answer that 周阿姨 is followed arrives late, when 老陈 is shown again. He isn't followed.
  const answer = control.hold(`im/myFriend/isFollowing/${zhouId}`, { envelope: { code: 200, data: true } });
  control.next(`im/myFriend/isFollowing/${chenId}`, { envelope: { code: 200, data: false } });
  const responseAbout = (id: string) => page.waitForResponse((response) => response.url().endsWith(id));
  // Both waits start before the taps, as `waitForResponse` doesn't see responses that have already
  // arrived.
  const [own, late] = [responseAbout(chenId), responseAbout(zhouId)];
  await next.tap();
  await next.tap();
  await own;
  // The button said Hi before, so this text shows that the new answer about 老陈 has been applied.
  // Only then is the late one released.
  await expect.poll(() => button.innerText()).toBe('+ 关注');
  answer();
  await (await late).finished();
  expect(await button.innerText()).toBe('+ 关注');
});
