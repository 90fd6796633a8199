import { expect, test } from 'vitest';
import { maskCodePhone } from '@/app/core/utils/phone_number';
import { HealthCodeController } from '@/app/modules/health/tools/code/controllers/health_code_controller';
import {
  HealthTaskController,
  weekDates,
} from '@/app/modules/health/tools/task/controllers/health_task_controller';
import { ownArchive, relativesOf } from '../../../server/shared/families.ts';
import { entryOf } from '../entry_of.ts';
import { server, signIn, withServer, xiaoman, zhou } from '../stand_in.ts';
import { time } from '../time.ts';

withServer();

const planPath = 'health/front/task/index/finish';

const contents = ({ taskPlan }: HealthTaskController) =>
  taskPlan.value?.sections.flatMap(({ items }) => items.map(({ content }) => content));

test('a relative has their own tasks, which are only ticked when the server accepts it', async () => {
  const father = relativesOf(server.world, signIn(xiaoman)).find(
    ({ relationship }) => relationship === '爸爸',
  );
  const tasks = new HealthTaskController(entryOf({ relationId: father?.id }));
  await tasks.taskPlan.open();
  expect(contents(tasks)).toEqual(['太极拳20分钟', '食盐少于5克']);
  const [section] = tasks.taskPlan.value?.sections ?? [];
  const [item] = section?.items ?? [];
  if (!section || !item) throw new Error('no task');

  server.control.next('health/front/task/index/editStatus', { envelope: { code: 500, msg: '系统繁忙' } });
  await tasks.punchTask(section.key, item);
  expect(tasks.taskPlan.value?.progress).toBe(0);
  await tasks.punchTask(section.key, item);
  expect(tasks.taskPlan.value?.progress).toBe(0.5);
  await tasks.taskPlan.refresh();
  expect(tasks.taskPlan.value?.progress).toBe(0.5);
});

test('a plan is only shown for its own day, and none is shown for a day that failed to load', async () => {
  signIn(zhou);
  const tasks = new HealthTaskController(entryOf());
  await tasks.taskPlan.open();
  expect(contents(tasks)).toHaveLength(4);
  server.control.next(planPath, { envelope: { code: 500, msg: '系统繁忙' } });
  const other = weekDates().find((day) => day.getDate() !== tasks.selectedDate.getDate()) as Date;
  tasks.selectDate(other);
  expect(tasks.taskPlan.value).toBeUndefined();
  await expect.poll(() => tasks.taskPlan.error).toBe('温馨提示:系统繁忙');
  expect(tasks.taskPlan.value).toBeUndefined();
});

test.each([
  [new Date(2026, 4, 20, 23, 30), 17],
  [new Date(2026, 4, 17), 17],
  [new Date(2026, 0, 1), 28],
])('the week of %s begins on Sunday', (now, first) => {
  time.stop(now);
  expect(weekDates().map((day) => day.getDay())).toEqual([0, 1, 2, 3, 4, 5, 6]);
  expect(weekDates()[0]?.getDate()).toBe(first);
});

test("the health code contains the resident's own archive id, even if the page got none", async () => {
  const resident = signIn(zhou);
  const code = new HealthCodeController(
    entryOf({ name: '自己', userName: '周慧琴', phone: '139 0013-9000' }),
  );
  await code.archive.open();
  expect(code.qrPayload).toBe(`user_${ownArchive(server.world, resident).id}_${code.generatedAt}`);
  expect([code.displayName, code.displayCode]).toEqual(['周慧琴', '1390****000']);
  expect(['139****9000', '1390013'].map(maskCodePhone)).toEqual(['139****9000', '']);
});
