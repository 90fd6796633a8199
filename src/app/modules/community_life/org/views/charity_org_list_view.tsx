import { useState } from 'react';
import { useEntry } from '@/app/core/navigation/use_controller';
import { PagedList } from '@/app/core/utils/paged_list';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import { getFollowedCommunityOrgs } from '@/app/data/providers/community_life';
import { errorTexts } from '../../error_texts';
import { CommunityOrgCard } from '../widgets/community_org_card';

/** The pages 公益组织 and 收藏组织 show the same organisations, as the server has only one list. */
export const CharityOrgListView = () => {
  const title = useEntry().name === '/community/org/follow' ? '收藏组织' : '公益组织';
  const [list] = useState(() => new PagedList(getFollowedCommunityOrgs, { end: 'shortPage' }));
  return (
    <div className="screen" style={{ background: 'var(--page-grey)' }}>
      <CommonAppBar title={title} />
      <ScrollView className="grow" onRefresh={list.refresh}>
        <InfiniteList
          list={list}
          columns={1}
          errorTexts={errorTexts}
          itemBuilder={(one) => <CommunityOrgCard organisation={one} />}
          empty={<EmptyState text={`暂无${title}`} />}
        />
      </ScrollView>
    </div>
  );
};
