import { useEffect, useState } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { onReturn } from '@/app/core/navigation/on_return';
import { useEntry } from '@/app/core/navigation/use_controller';
import { PagedList } from '@/app/core/utils/paged_list';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import { getCollectedOrgs, getFollowedCommunityOrgs } from '@/app/data/providers/community_life';
import { errorTexts } from '../../error_texts';
import { CommunityOrgCard } from '../widgets/community_org_card';

/** All organisations, or those that the resident follows. */
export const CharityOrgListView = () => {
  const entry = useEntry();
  const isOwn = entry.name === '/community/org/follow';
  const title = isOwn ? '收藏组织' : '公益组织';
  const [list] = useState(() =>
    isOwn
      ? new PagedList(getCollectedOrgs, { end: 'total' })
      : new PagedList(getFollowedCommunityOrgs, { end: 'shortPage' }),
  );
  // They are followed, and no longer, on their own pages.
  useEffect(() => (isOwn ? onReturn(entry, list.refresh) : undefined), [entry, isOwn, list]);
  return (
    <div className="screen" style={{ background: 'var(--page-grey)' }}>
      <CommonAppBar title={title} />
      <ScrollView className="grow" onRefresh={list.refresh}>
        <InfiniteList
          list={list}
          columns={1}
          errorTexts={errorTexts}
          itemBuilder={(one) => <CommunityOrgCard organisation={one} />}
          empty={
            <EmptyState text={`暂无${title}`}>
              {isOwn && (
                <button type="button" className="btn low" onClick={() => nav.push('/charity/org/list')}>
                  看看公益组织
                </button>
              )}
            </EmptyState>
          }
        />
      </ScrollView>
    </div>
  );
};
