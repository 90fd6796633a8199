import { showWechatShareSheet } from '@/app/core/widgets/share/wechat/sheet/wechat_share_sheet_overlay';
import type { ImgtItemModel } from '@/app/data/models/imgt_item_model';

/** The link has no host: the page follows the scheme at once. */
export const shareVideo = ({ id }: ImgtItemModel) =>
  showWechatShareSheet(() => `velmora:///square/video/info/${id}`);
