import { page } from '@/app/core/navigation/entry';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { EmptyState } from '@/app/core/widgets/states';

/** Nothing leads here with an activity yet. */
const Page = () => (
  <div className="screen">
    <CommonAppBar title="签到" />
    <EmptyState text="活动信息异常" />
  </div>
);

export default page(Page);
