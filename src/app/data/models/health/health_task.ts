import { type Int64, isMap } from '@/app/core/utils/json_value';
import { type Model, model, readDate, realRule } from '@/app/core/utils/readers';
import { count, id, text, textOr } from './health_readers';

const status = text('status', 'finishStatus', 'taskStatus', 'isFinish', 'finished');

export const HealthTaskItemModel = model({
  id: id('healthTaskId', 'adviceId', 'taskId', 'id', 'health_task_id'),
  content: text(
    'taskContent',
    'content',
    'taskName',
    'name',
    'title',
    'healthTaskTitle',
    'advice',
    'healthTaskName',
    'cookingMethod',
    'distance',
    'portion',
    'foodType',
    'remark',
  ),
  isDone: (json) => ['1', 'true'].includes(status(json)),
});
export type HealthTaskItemModel = Model<typeof HealthTaskItemModel>;

const sections = { exerciseTasks: '运动', dietAdvices: '饮食', otherTasks: '其他' };
/** Also sent to the server, as `healthTaskName`, when a task of the section is done. */
export type HealthTaskSection = keyof typeof sections;

export interface HealthTaskSectionModel {
  key: HealthTaskSection;
  title: string;
  items: HealthTaskItemModel[];
}

/** Reads a section: a list of tasks, a record that contains the list, a single task, or only its text. */
function itemsIn(value: unknown): HealthTaskItemModel[] {
  const { tasks, list, items, records, rows } = isMap(value) ? value : {};
  const tasksOf = [value, tasks, list, items, records, rows].find(Array.isArray);
  const single = isMap(value) ? value : { content: value };
  return (
    (tasksOf ?? [single])
      .filter(isMap)
      .map(HealthTaskItemModel.fromJson)
      // A task without a text can still be ticked off.
      .filter(({ id, content }) => id > 0 || content !== '')
  );
}

const completion = realRule<undefined>({ pick: 'readable', fallback: undefined });

/** The health tasks for one day. */
export const HealthTaskModel = model(
  {
    /** Undefined where the server doesn't say. */
    date: (json) => readDate(text('createDate', 'date', 'taskDate')(json)),
    recordedDays: count('recordedDays', 'recordDays', 'finishDays', 'finishDay', 'continueDays', 'days'),
    sections: (json): HealthTaskSectionModel[] =>
      (Object.keys(sections) as HealthTaskSection[])
        .map((key) => {
          const section = isMap(json[key]) ? json[key] : {};
          const title = textOr(sections[key])('title', 'name', 'taskTypeName')(section);
          return { key, title, items: itemsIn(json[key]) };
        })
        .filter(({ items }) => items.length > 0),
    /** As the server counts it, in per cent or as a fraction. */
    completion: completion('completion', 'completeRate', 'completionRate', 'progress'),
  },
  {
    /** From 0 to 1. */
    get progress(): number {
      if (this.completion !== undefined)
        return Math.max(0, Math.min(1, this.completion > 1 ? this.completion / 100 : this.completion));
      const items = this.sections.flatMap((section) => section.items);
      return items.length === 0 ? 0 : items.filter((item) => item.isDone).length / items.length;
    },
  },
);
export type HealthTaskModel = Model<typeof HealthTaskModel>;

/** Returns the plan with a task marked as done. `completion` is cleared, so `progress` is counted from the tasks. */
export const updateTaskStatus = (
  plan: HealthTaskModel,
  key: HealthTaskSection,
  taskId: Int64,
): HealthTaskModel =>
  HealthTaskModel.with(plan, {
    completion: undefined,
    sections: plan.sections.map((section) =>
      section.key === key
        ? {
            ...section,
            items: section.items.map((item) => (item.id === taskId ? { ...item, isDone: true } : item)),
          }
        : section,
    ),
  });
