import { observer } from 'mobx-react-lite';
import type { ComponentType } from 'react';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { HeaderBg } from '@/app/core/widgets/header_bg';
import { EmptyState } from '@/app/core/widgets/states';
import { Tabs } from '@/app/core/widgets/tabs';
import {
  type EstateTab,
  SquareCommunityHomeController,
  tabTitles,
} from '../controllers/square_community_home_controller';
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
const pages: Record<EstateTab, ComponentType> = {
  社区公告: CommunityNewsList,
  社区活动: CommunityActList,
  物业缴费: PropertyPaymentList,
  物业报修: MaintenanceRequestList,
  物业投诉: PropertyComplaintList,
  // Opens a page of its own.
  一键开门: Nothing,
  人脸门禁: Nothing,
};

export const SquareCommunityHomeView = observer(function SquareCommunityHomeView() {
  const { currentTab, onTabTap } = useController(SquareCommunityHomeController);
  return (
    <div className={`screen ${css.page}`}>
      <HeaderBg />
      <CommonAppBar title="社区服务" backgroundColor="transparent" />
      <Tabs words={tabTitles} chosen={currentTab} onChoose={onTabTap}>
        {(opened) => {
          const title = tabTitles[opened];
          const Page = title && pages[title];
          return Page && <Page />;
        }}
      </Tabs>
    </div>
  );
});
