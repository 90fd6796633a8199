import { expect, test } from 'vitest';
import { familiesOf } from '../../server/shared/families.ts';
import { helpsOf } from '../../server/shared/helps.ts';
import { chen, xiaoman } from '../residents.ts';
import { expectMessage, openApp, openPage, withBrowser } from './app.ts';
import { restartDuring } from './restart.ts';

withBrowser();

test('a call for volunteers is published only once when the app restarts before the response', async () => {
  const app = await openApp({ as: xiaoman });
  const { page, screen, standIn } = app;
  const { world } = standIn;
  const title = '周六上午一起打扫河边的小路和草地';
  const draft = {
    title,
    content: '带上手套就好，垃圾袋和水由物业准备',
    address: '喷泉广场&滨河路40号',
    helpType: 1,
    organization: '滨河志愿队',
    phone: xiaoman,
    needPeople: 5,
    startTime: '2049-05-01 09:00:00',
    endTime: '2049-05-01 11:00:00',
    latitude: '37.5',
    longitude: '122.1',
    fileList: [world.file('activities/ball-game.webp')],
  };
  await screen('/main/tab').waitFor();
  await page.evaluate((text) => localStorage.setItem(`help_draft_${text.id}`, text.draft), {
    id: String(world.byPhone(xiaoman).id),
    draft: JSON.stringify(draft),
  });
  const open = () => openPage(page, '/welfare/arount/assist/release');
  const code = page.getByRole('textbox', { name: '验证码', exact: true });
  const publish = page.getByRole('button', { name: '提交发布' });
  await open();
  await code.fill(world.sendCode(xiaoman));
  await restartDuring(app, 'community/charityCircum/addCircum', () => publish.tap());
  const calls = () => helpsOf(world).filter((help) => help.title === title).length;
  await expect.poll(calls).toBe(1);
  await open();
  await code.fill(world.sendCode(xiaoman));
  await publish.tap();
  await expectMessage(page, '发布成功');
  expect(calls()).toBe(1);
});

test('if the app restarts while a relative is being added, no second SMS code is needed', async () => {
  const app = await openApp({ as: chen });
  const { page, screen, standIn } = app;
  const form = screen('/health/add-member');
  await screen('/main/tab').waitFor();
  await openPage(page, '/health/add-member');
  await form.getByLabel('称呼').fill('老伴');
  await form.getByLabel('姓名').fill('吴丽');
  await form.getByLabel('手机号').fill('13600136999');
  await form.getByLabel('验证码').fill(standIn.world.sendCode('13600136999'));
  await restartDuring(app, 'health/front/file/index/addRelations', () =>
    form.getByRole('button', { name: '确定添加' }).tap(),
  );
  const { archives } = familiesOf(standIn.world);
  await expect.poll(() => archives.some(({ data }) => data.name === '吴丽')).toBe(true);
  // 小屿 opens pages with arguments, even if it has none for the form.
  await openPage(page, '/health/add-member', {});
  await form.getByRole('button', { name: '完善档案' }).tap();
  await expect.poll(() => screen('/health/archive').getByLabel('姓名').inputValue()).toBe('吴丽');
});
