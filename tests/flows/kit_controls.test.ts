/*
 * Checks the larger controls on the `/kit` page: search, tabs, dialog, pickers and the layout
 * around the phone's keyboard. A desktop browser opens no such keyboard, so the tests look at the
 * focus instead, or shrink the viewport and imitate the events that a phone sends. Each test opens
 * the app anew and so starts from the samples' initial values, such as a birthday in 1990. Results
 * are read from the page itself, either from the texts that show the answers or from the measured
 * position of elements.
 */
import { expect, test } from 'vitest';
import { xiaoman } from '../residents.ts';
import { expectMessage, openApp, withBrowser } from './app.ts';

withBrowser();

const openKit = () => openApp({ as: xiaoman, at: '/kit' });

test('searching hides the keyboard; 清空 shows everything again, and the keyboard', async () => {
  const { page } = await openKit();
  await page.getByRole('button', { name: '搜索', exact: true }).first().tap();
  const field = page.getByPlaceholder('搜索二手闲置');
  // A phone shows its keyboard while a field has the focus, so the focus stands for the keyboard
  // here.
  const isTyping = () => field.evaluate((input) => input === document.activeElement);
  await field.fill('自行车');
  await field.press('Enter');
  await expectMessage(page, '搜索：自行车');
  expect(await isTyping()).toBe(false);
  await page.getByRole('button', { name: '清空' }).tap();
  await expectMessage(page, '显示全部');
  expect([await field.inputValue(), await isTyping()]).toEqual(['', true]);
});

test('tabs keep their scroll position, and a tab is only rendered once it is opened', async () => {
  const { page } = await openKit();
  const row = (text: string) => page.getByText(text, { exact: true });
  await row('全部 15').scrollIntoViewIfNeeded();
  expect(await row('待付款 1').count()).toBe(0);
  await page.getByRole('tab', { name: '待付款' }).tap();
  await row('待付款 1').waitFor();
  await page.getByRole('tab', { name: '全部' }).tap();
  const { y = 0 } = (await row('全部 15').boundingBox()) ?? {};
  // The element two levels above the row is the list that scrolls. A list that had jumped back to
  // its start would leave row 15 below its lower edge.
  const list = await row('全部 15').locator('xpath=../..').boundingBox();
  expect(y).toBeGreaterThanOrEqual(list?.y ?? 0);
  // If neither element has a box, both fallbacks are 0 and this comparison fails, so missing
  // elements can't pass unnoticed.
  expect(y).toBeLessThan((list?.y ?? 0) + (list?.height ?? 0));
});

test('a dialog keeps the typed text after a refusal and after a tap outside', async () => {
  const { page } = await openKit();
  const answers = page.getByLabel('回答');
  await page.getByRole('button', { name: '昵称' }).tap();
  const field = page.getByRole('textbox', { name: '修改昵称' });
  await field.fill('小满广告');
  await page.getByRole('button', { name: '确定' }).tap();
  await page.getByText('昵称含有不当内容').waitFor();
  // Taps near the top of the screen, outside the dialog. The refused text must still be there
  // afterwards, so that it can be corrected instead of typed again.
  await page.touchscreen.tap(180, 20);
  expect(await field.inputValue()).toBe('小满广告');
  await field.fill('  小满 ');
  await page.getByRole('button', { name: '确定' }).tap();
  await field.waitFor({ state: 'detached' });
  // The pattern is anchored at the start, so the two spaces typed in front of the name must have
  // been removed.
  expect(await answers.innerText()).toMatch(/^小满 /);
});

test('the date picker offers the days of the chosen month, and back closes an open filter first', async () => {
  const { page } = await openKit();
  await page.getByRole('button', { name: '生日' }).tap();
  await page.getByRole('option', { name: '2月', exact: true }).tap();
  // February 1990 has 28 days, so the later day that was selected before has to fall back to the
  // last one that exists.
  await page.getByRole('option', { name: '28日', selected: true }).waitFor();
  await page.getByRole('button', { name: '确定' }).tap();
  expect(await page.getByLabel('所选时间').innerText()).toContain('1990/2/28');

  await page.getByRole('button', { name: '选择服务商' }).tap();
  const seller = page.getByRole('button', { name: '邻里家政' });
  await seller.waitFor();
  // Back may only close the filter. If it left the page as well, the button tapped next would be
  // gone.
  await page.evaluate('history.back()');
  await seller.waitFor({ state: 'detached' });
  await page.getByRole('button', { name: '选择服务商' }).tap();
  await seller.tap();
  // Only the filter's button still has that name, as it shows the choice.
  expect(await seller.count()).toBe(1);
});

test('wheels that turn on while a date is being drawn, two of them at once, are not moved back', async () => {
  const { page } = await openKit();
  await page.getByRole('button', { name: '生日' }).tap();
  await page.getByRole('option', { name: '1990年', selected: true }).waitFor();
  // The first two lists are the years and the months. The day's wheel is never touched.
  await page.getByRole('listbox').evaluateAll(([year, month]) => {
    // Turns a wheel by whole rows, measured by its first one. Negative numbers lead to earlier
    // values.
    const turn = (wheel: Element | undefined, rows: number) =>
      wheel?.scrollBy(0, rows * (wheel.firstElementChild as HTMLElement).offsetHeight);
    // iPhones report new positions at any time, not only before they draw.
    const turnOn = () => {
      turn(year, -5);
      turn(month, 2);
    };
    // Runs in the middle of the first movement, when the picker is already reacting to it. `once`
    // is needed because `turnOn` scrolls the year itself and would otherwise call itself again and
    // again.
    year?.addEventListener('scroll', turnOn, { once: true });
    turn(year, -5);
  });
  await page.getByRole('option', { name: '3月', selected: true }).waitFor();
  await page.getByRole('button', { name: '确定' }).tap();
  // The year turns twice by 5 rows, 1990 - 10 = 1980, and the month by 2, from January to March.
  // March has 31 days, so the day stays at 31.
  expect(await page.getByLabel('所选时间').innerText()).toContain('1980/3/31');
});

test("the keyboard doesn't cover the field that is being typed in", async () => {
  const { page } = await openKit();
  const field = page.getByLabel('手机号');
  // Puts the field at the lower edge, where an opening keyboard would cover it.
  await field.evaluate((input) => input.scrollIntoView({ block: 'end' }));
  await field.tap();
  await page.setViewportSize({ width: 375, height: 440 });
  await expect
    .poll(() => field.evaluate((input) => input.getBoundingClientRect().bottom))
    .toBeLessThanOrEqual(440);
});

test("on iPhones, the page makes room for the app's own keyboard, not for that of another app", async () => {
  const { page } = await openKit();
  const appHeight = async () => (await page.locator('.app').boundingBox())?.height;
  /** What an iPhone tells the page while 440 pixels are visible above a keyboard. */
  const report = (event: string, innerHeight: number) =>
    page.evaluate(
      ([type, value]) => {
        // Both values are read-only in a browser, so they are redefined. `configurable` allows the
        // second report to do so again with another height; without it, that call would throw.
        Object.defineProperty(window, 'innerHeight', { configurable: true, value });
        Object.defineProperty(visualViewport, 'height', { configurable: true, value: 440 });
        visualViewport?.dispatchEvent(new Event(type));
      },
      [event, innerHeight] as const,
    );
  // The resident comes from WeChat, where they were typing.
  await report('resize', 812);
  // No field of the app has the focus yet, so the 440 visible pixels must not shrink the page.
  expect(await appHeight()).toBe(812);
  // The app's own keyboard is as high, so the iPhone only tells that it has scrolled the page up.
  const field = page.getByLabel('手机号');
  await field.tap();
  await report('scroll', 440);
  expect(await appHeight()).toBe(440);
  // After some time in the background, it may not even tell that the keyboard has closed.
  await field.blur();
  // Nothing is reported after `blur`, so the app has to regain its full height by itself.
  await expect.poll(appHeight).toBe(812);
});

test('on an unfolded phone, the page keeps its width when the keyboard opens', async () => {
  const { page } = await openApp({ as: xiaoman, viewport: { width: 720, height: 832 } });
  const phone = await page.context().newCDPSession(page);
  // The screen keeps its size while only the viewport gets lower, as with a real keyboard. At 720
  // by 480 the viewport is wider than high although nobody turned the phone, and the app must
  // still stay 375 wide.
  const screen = { screenWidth: 720, screenHeight: 832, deviceScaleFactor: 1, mobile: true };
  await phone.send('Emulation.setDeviceMetricsOverride', { width: 720, height: 480, ...screen });
  await expect.poll(() => page.locator('.app').boundingBox()).toMatchObject({ width: 375, height: 480 });
});
