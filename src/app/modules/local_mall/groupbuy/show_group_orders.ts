import { nav } from '@/app/core/navigation/navigator';
import {
  CommunityGroupbuyShellController,
  groupTabs,
} from './controllers/community_groupbuy_shell_controller';

/** After a purchase, goes back to the group-buying page and shows its orders. Opens that page if it isn't open. */
export function showGroupOrders() {
  const shell = nav.popUntil('/local-mall/groupbuy/index', { orFirst: true });
  if (shell) shell.find(CommunityGroupbuyShellController).showOrders();
  else nav.push('/local-mall/groupbuy/index', { tab: groupTabs.orders });
}
