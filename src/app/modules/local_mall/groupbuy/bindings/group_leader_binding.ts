import { page } from '@/app/core/navigation/entry';
import type { LeaderGroup } from '@/app/data/models/group_buying/group_news';
import { given } from '../../bindings/mall_page';
import { GroupLeaderController } from '../controllers/group_leader_controller';
import { GroupLeaderView } from '../views/group_leader_view';

declare global {
  interface PageTypes {
    /** Any group of the leader says who they are. */
    '/local-mall/groupbuy/leader': { args: LeaderGroup };
  }
}

export default page(given(GroupLeaderView, 'masterId'), (entry) => {
  if (entry.arg('masterId')) entry.put(GroupLeaderController);
});
