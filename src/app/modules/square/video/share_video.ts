import { shareLink } from '@/app/core/widgets/share/share_link';
import { showWechatShareSheet } from '@/app/core/widgets/share/wechat_share_sheet';
import type { ImgtItemModel } from '@/app/data/models/imgt_item_model';
import { squareTracker } from '../behavior/square_behavior_tracker';

export function handleShareTap({ id, title }: ImgtItemModel) {
  squareTracker.recordShare(id, title);
  return showWechatShareSheet(shareLink('/square/video/info', id));
}
