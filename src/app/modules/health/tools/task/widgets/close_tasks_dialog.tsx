import type { Close } from '@/app/core/navigation/navigator';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import type { HealthTaskController } from '../controllers/health_task_controller';
import css from './close_tasks_dialog.module.css';

interface Props {
  tasks: HealthTaskController;
  close: Close<void>;
}

/** Stays open when the server refuses. */
export function CloseTasksDialog({ tasks, close }: Props) {
  const confirm = async () => {
    if (await tasks.confirmCloseToday()) close();
  };
  const leave = () => {
    close();
    tasks.backToTaskEntry();
  };
  return (
    <div className={css.dialog}>
      <i aria-hidden="true">!</i>
      <p>您确定要关闭每日的健康任务吗？</p>
      <div>
        <PrimaryBtn text="取消" size="big" look="quiet" onTap={() => close()} />
        <PrimaryBtn text="确定" size="big" onTap={confirm} />
      </div>
      <footer>
        <button type="button" onClick={() => close()}>
          返回当前页
        </button>
        <button type="button" onClick={leave}>
          返回任务入口页
        </button>
      </footer>
    </div>
  );
}
