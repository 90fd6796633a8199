import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { useEntry } from '@/app/core/navigation/use_controller';
import { Chips } from '@/app/core/widgets/chips';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import { openActivityDetail } from '../../charity/controllers/charity_home_controller';
import { errorTexts } from '../../error_texts';
import { activityFilters, CommunityActivityController } from '../controllers/community_activity_controller';
import { CommunityActivityCard } from '../widgets/community_activity_card';

export const CommunityActivityView = observer(function CommunityActivityView() {
  const entry = useEntry();
  const [activities] = useState(() => new CommunityActivityController(entry));
  const { page, chosen, selectFilter, list } = activities;
  return (
    <div className="screen" style={{ background: 'var(--page-grey)' }}>
      <CommonAppBar title={page.title} />
      {page.shows === 'mine' && (
        <Chips words={activityFilters.map(([word]) => word)} chosen={chosen} onChoose={selectFilter} />
      )}
      <ScrollView className="grow" onRefresh={list.refresh}>
        <InfiniteList
          list={list}
          columns={1}
          errorTexts={errorTexts}
          itemBuilder={(activity) => (
            <CommunityActivityCard activity={activity} onTap={() => openActivityDetail(activity.id)} />
          )}
          empty={
            <EmptyState text={page.empty}>
              {page.shows !== 'all' && (
                <button type="button" className="btn low" onClick={() => nav.push('/charity/activity/list')}>
                  看看公益活动
                </button>
              )}
            </EmptyState>
          }
        />
      </ScrollView>
    </div>
  );
});
