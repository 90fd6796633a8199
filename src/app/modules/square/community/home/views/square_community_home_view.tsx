import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { HeaderBg } from '@/app/core/widgets/header_bg';
import { EmptyState } from '@/app/core/widgets/states';
import { Tabs } from '@/app/core/widgets/tabs';
import { SquareCommunityHomeController, tabTitles } from '../controllers/square_community_home_controller';
import { MaintenanceRequestList, PropertyComplaintList } from '../widgets/case_tabs';
import css from '../widgets/community.module.css';
import { CommunityActList } from '../widgets/community_act_list';
import { CommunityNewsList } from '../widgets/community_news_list';
import { PropertyPaymentList } from '../widgets/property_payment_list';

const Nothing = () => (
  <div className={css.content}>
    <EmptyState text="暂无相关数据" />
  </div>
);
const pages = [
  CommunityNewsList,
  CommunityActList,
  PropertyPaymentList,
  MaintenanceRequestList,
  PropertyComplaintList,
  Nothing,
  Nothing,
];

export const SquareCommunityHomeView = observer(function SquareCommunityHomeView() {
  const { currentTab, onTabTap } = useController(SquareCommunityHomeController);
  return (
    <div className={`screen ${css.page}`}>
      <HeaderBg />
      <CommonAppBar title="社区服务" backgroundColor="transparent" />
      <Tabs words={tabTitles} chosen={currentTab} onChoose={onTabTap}>
        {(opened) => {
          const Page = pages[opened];
          return Page && <Page />;
        }}
      </Tabs>
    </div>
  );
});
