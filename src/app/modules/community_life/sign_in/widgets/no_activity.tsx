import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { EmptyState } from '@/app/core/widgets/states';

/** Shown by the sign-in pages when they are opened without an activity. */
export const NoActivity = () => (
  <div className="screen">
    <CommonAppBar title="签到" />
    <EmptyState text="活动信息异常" />
  </div>
);
