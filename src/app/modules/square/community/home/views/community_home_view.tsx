import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { HeaderBg } from '@/app/core/widgets/header_bg';
import { EmptyState } from '@/app/core/widgets/states';
import { Tabs } from '@/app/core/widgets/tabs';
import { CommunityHomeController, tabs } from '../controllers/community_home_controller';
import { ActivityList } from '../widgets/activity_list';
import { BillTab } from '../widgets/bill_tab';
import { ComplaintTab, RepairTab } from '../widgets/case_tabs';
import css from '../widgets/community.module.css';
import { NoticeList } from '../widgets/notice_list';

const Nothing = () => <EmptyState text="暂无相关数据" />;
const pages = [NoticeList, ActivityList, BillTab, RepairTab, ComplaintTab, Nothing, Nothing];

export const CommunityHomeView = observer(function CommunityHomeView() {
  const { tab, choose } = useController(CommunityHomeController);
  return (
    <div className={`screen ${css.page}`}>
      <HeaderBg />
      <CommonAppBar title="社区服务" backgroundColor="transparent" />
      <Tabs words={tabs} chosen={tab} onChoose={choose}>
        {(opened) => {
          const Page = pages[opened];
          return Page && <Page />;
        }}
      </Tabs>
    </div>
  );
});
