import { observer } from 'mobx-react-lite';
import { Icon } from '@/app/core/widgets/icon';
import type { EmploymentReceivedOrderModel } from '@/app/data/models/employment/received_order';
import { orderStatuses } from '@/app/data/models/order/my_order';
import camera from '@/assets/images/community_activity_signingIn_status_camera_icon.svg?raw';
import type { EmploymentActions, GigAction } from '../controllers/employment_actions';
import css from './gig_tile.module.css';

const { employment: job } = orderStatuses;

/** Whether the next step is the worker's: to accept the job, to start it or to finish it. */
export const canWork = (gig: EmploymentReceivedOrderModel) =>
  [job.paid, job.accepted].includes(gig.order.orderStatus);

interface Props {
  gig: EmploymentReceivedOrderModel;
  actions: EmploymentActions;
  /** Class of the buttons: `low` in a list; `grow` in a page's footer, whose width they share. */
  size?: 'low' | 'grow';
}

/** The buttons that accept or reject a job, and then start and finish it with a photo. */
export const WorkerButtons = observer(function WorkerButtons({ gig, actions, size = 'grow' }: Props) {
  const { orderStatus } = gig.order;
  const isPending = actions.isPending(gig);
  const button = (text: GigAction, look = '', icon?: string) => (
    <button
      type="button"
      className={`btn ${size} ${look}`}
      data-deliberate={text === '接单'}
      disabled={isPending}
      onClick={() => actions.run(gig, text)}
    >
      {icon && <Icon svg={icon} size={18} color="currentColor" />}
      {isPending && !look.includes('quiet') ? '处理中' : text}
    </button>
  );
  if (orderStatus === job.paid)
    return (
      <>
        {button('拒接', 'quiet line')}
        {button('接单')}
      </>
    );
  if (orderStatus !== job.accepted) return null;
  return gig.hasStartedService
    ? button('拍照完成', css.finish, camera)
    : button('拍照开始', css.start, camera);
});
