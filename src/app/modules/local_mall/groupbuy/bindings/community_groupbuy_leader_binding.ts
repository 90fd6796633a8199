import { page } from '@/app/core/navigation/entry';
import type { CommunityGroupbuyRecentModel } from '@/app/data/models/groupbuy/groupbuy_portal';
import { requireArguments } from '../../bindings/mall_page';
import { CommunityGroupbuyLeaderController } from '../controllers/community_groupbuy_leader_controller';
import { CommunityGroupbuyLeaderView } from '../views/community_groupbuy_leader_view';

declare global {
  interface PageTypes {
    /** Any of the leader's groups, as each includes the leader's details. */
    '/local-mall/groupbuy/leader': { args: CommunityGroupbuyRecentModel };
  }
}

export default page(requireArguments(CommunityGroupbuyLeaderView, 'groupMasterId'), (entry) => {
  if (entry.arg('groupMasterId')) entry.put(CommunityGroupbuyLeaderController);
});
