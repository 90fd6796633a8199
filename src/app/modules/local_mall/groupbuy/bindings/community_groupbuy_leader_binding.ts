import { page } from '@/app/core/navigation/entry';
import type { CommunityGroupbuyRecentModel } from '@/app/data/models/groupbuy/groupbuy_portal';
import { given } from '../../bindings/mall_page';
import { CommunityGroupbuyLeaderController } from '../controllers/community_groupbuy_leader_controller';
import { CommunityGroupbuyLeaderView } from '../views/community_groupbuy_leader_view';

declare global {
  interface PageTypes {
    /** Any group of the leader says who they are. */
    '/local-mall/groupbuy/leader': { args: CommunityGroupbuyRecentModel };
  }
}

export default page(given(CommunityGroupbuyLeaderView, 'groupMasterId'), (entry) => {
  if (entry.arg('groupMasterId')) entry.put(CommunityGroupbuyLeaderController);
});
