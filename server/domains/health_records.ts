import type { Int64 } from '../../src/app/core/utils/json_value.ts';
import { byId, type MakeDomain, refuse, timeText } from '../domain.ts';
import { dailyTasks } from '../seeds/health_tasks.ts';
import { type Archive, mayUse, memberFor, ownArchive } from '../shared/families.ts';

interface Task {
  id: Int64;
  archive: Archive;
  day: string;
  section: string;
  content: string;
  isDone: boolean;
}

/** Days before the start on which everything was done. */
const keptDays = 11;
const dayLength = 86_400_000;

/** Assessments, vital signs, tasks, fences and uploaded reports. */
export const healthRecords: MakeDomain = (world) => {
  const tasks = world.part('health tasks', (): Task[] => []);
  const closed = world.part('closed health tasks', () => new Set<string>());
  const dayBefore = (days: number) => timeText(world.now() - days * dayLength).slice(0, 10);
  const firstDay = dayBefore(keptDays);
  const startDay = dayBefore(0);

  const tasksOn = (archive: Archive, day: string): Task[] => {
    const isOn = (task: Task) => task.archive === archive && task.day === day;
    if (closed.has(`${archive.id} ${day}`) || day < firstDay) return [];
    if (!tasks.some(isOn)) {
      for (const [section, content] of dailyTasks[String(archive.data.name)] ?? []) {
        tasks.push({ id: world.newId(), archive, day, section, content, isDone: day < startDay });
      }
    }
    return tasks.filter(isOn);
  };

  return {
    calls: {
      'POST health/front/task/index/finish': ({ resident, body }) => {
        const archive = memberFor(world, resident, body.relationId);
        const day = String(body.createDate ?? '').slice(0, 10);
        if (Number.isNaN(Date.parse(day))) refuse('日期不正确');
        const all = tasksOn(archive, day);
        const section = (key: string) => ({
          tasks: all
            .filter((task) => task.section === key)
            .map(({ id, content, isDone }) => ({ id, taskContent: content, status: isDone ? '1' : '0' })),
        });
        const kept = tasks.filter((task) => task.archive === archive && task.day >= startDay && task.isDone);
        const recordedDays = dailyTasks[String(archive.data.name)]
          ? keptDays + new Set(kept.map((task) => task.day)).size
          : 0;
        return {
          createDate: day,
          recordedDays,
          exerciseTasks: section('exerciseTasks'),
          dietAdvices: section('dietAdvices'),
          otherTasks: section('otherTasks'),
        };
      },
      'POST health/front/task/index/editStatus': ({ resident, body }) => {
        const task = byId(tasks, body.healthTaskId);
        if (!task || !mayUse(world, resident, task.archive) || task.section !== body.healthTaskName) {
          return refuse('任务不存在');
        }
        if (task.day > dayBefore(0)) refuse('还没到这一天，不能打卡');
        task.isDone = body.status === '1';
      },
      'GET health/front/task/index/delStatus': ({ resident }) => {
        closed.add(`${ownArchive(world, resident).id} ${dayBefore(0)}`);
      },
    },
  };
};
