import { nav } from '@/app/core/navigation/navigator';
import {
  CommunityGroupbuyShellController,
  groupTabs,
} from './controllers/community_groupbuy_shell_controller';

/** Leads from a purchase to the resident's orders, wherever it began. */
export function showGroupOrders() {
  const shell = nav.popUntil('/local-mall/groupbuy/index', { orFirst: true });
  if (shell) shell.find(CommunityGroupbuyShellController).showOrders();
  else nav.push('/local-mall/groupbuy/index', { tab: groupTabs.orders });
}
