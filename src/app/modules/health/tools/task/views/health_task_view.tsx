import { observer } from 'mobx-react-lite';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { isSameDay, monthDayText, today, weekDays } from '@/app/core/utils/days';
import { shownToday } from '@/app/core/utils/new_day';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Icon } from '@/app/core/widgets/icon';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { ProgressRing } from '@/app/core/widgets/progress_ring';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState, LoadingState } from '@/app/core/widgets/states';
import type { HealthTaskModel, HealthTaskSectionModel } from '@/app/data/models/health/health_task';
import diet from '@/assets/images/health_task_diet.svg?raw';
import exercise from '@/assets/images/health_task_exercise.svg?raw';
import recorded from '@/assets/images/health_task_recorded.svg?raw';
import sleep from '@/assets/images/health_task_sleep.svg?raw';
import pet from '@/assets/images/pet.webp';
import cards from '../../cards.module.css';
import { HealthTaskController, weekDates } from '../controllers/health_task_controller';
import { CloseTasksDialog } from '../widgets/close_tasks_dialog';
import css from './health_task_view.module.css';

const icons = { exerciseTasks: exercise, dietAdvices: diet, otherTasks: sleep };

export const HealthTaskView = observer(function HealthTaskView() {
  const tasks = useController(HealthTaskController);
  const { selectedDate, taskPlan, canClose } = tasks;
  const askToClose = () =>
    nav.dialog<void>((close) => <CloseTasksDialog tasks={tasks} close={close} />, { outsideTap: 'stays' });
  return (
    <div className="screen air">
      <CommonAppBar
        title="健康任务"
        backgroundColor="none"
        actions={
          canClose && (
            <button type="button" onClick={askToClose}>
              关闭
            </button>
          )
        }
      />
      <ScrollView className="grow" onRefresh={taskPlan.refresh}>
        <Week />
        <LoadedView key={selectedDate.getTime()} of={taskPlan} loading={<Coming />}>
          {(value) => <Plan plan={value} dayWord={isSameDay(selectedDate, today()) ? '今日' : '这一天'} />}
        </LoadedView>
      </ScrollView>
    </div>
  );
});

const Week = observer(function Week() {
  const { selectedDate: chosen, selectDate } = useController(HealthTaskController);
  return (
    <nav className={`num ${css.week}`}>
      {weekDates().map((day) => {
        const isToday = isSameDay(day, shownToday());
        return (
          <button
            key={day.getTime()}
            type="button"
            aria-label={monthDayText(day)}
            aria-pressed={isSameDay(day, chosen)}
            aria-current={isToday ? 'date' : undefined}
            onClick={() => selectDate(day)}
          >
            {isToday ? '今' : weekDays[day.getDay()]}
            <b>{day.getDate()}</b>
          </button>
        );
      })}
    </nav>
  );
});

/** Shown while a day's plan loads. It has the plan's layout, so that nothing jumps between days. */
const Coming = () => (
  <>
    <div className={`${css.head} ${css.coming}`}>
      <i className="bone" />
      <i className="bone" />
    </div>
    <div className={cards.cardBones}>
      <LoadingState />
    </div>
  </>
);

function Plan({ plan, dayWord }: { plan: HealthTaskModel; dayWord: string }) {
  return (
    <>
      <div className={css.head}>
        <p>
          <Icon svg={recorded} />
          已记录{plan.recordedDays}天
        </p>
        <ProgressRing part={plan.progress} size={148} color="#22c6a2">
          完成度
          <b className="num">{Math.round(plan.progress * 100)}%</b>
        </ProgressRing>
        {plan.sections.length > 0 && <img src={pet} alt="" />}
      </div>
      <div className={cards.stack}>
        {plan.sections.map((section) => (
          <Section key={section.key} section={section} />
        ))}
        {plan.sections.length === 0 && (
          <section className={cards.card}>
            <EmptyState text="暂无健康任务">
              <small>{dayWord}还没有配置任务</small>
            </EmptyState>
          </section>
        )}
      </div>
    </>
  );
}

function Section({ section }: { section: HealthTaskSectionModel }) {
  const { punchTask } = useController(HealthTaskController);
  const { key, title, items } = section;
  return (
    <section className={`${cards.card} ${css.section}`}>
      <h2>{title}</h2>
      {items.map((item) => (
        <div key={`${item.id} ${item.content}`}>
          <Icon svg={icons[key]} className={css[key]} />
          <span className="grow">{item.content || '未命名任务'}</span>
          {item.isDone ? (
            <span className={css.done}>已打卡</span>
          ) : (
            item.id > 0 && (
              <button type="button" className="reach" onClick={() => punchTask(key, item)}>
                打卡
              </button>
            )
          )}
        </div>
      ))}
    </section>
  );
}
