import bag from '@/assets/images/bag_icon.webp';
import card from '@/assets/images/card_icon.webp';
import activity from '@/assets/images/mine_icon_activity.webp';
import collectOrg from '@/assets/images/mine_icon_collect_org.webp';
import followActivity from '@/assets/images/mine_icon_follow_activity.webp';
import helpManage from '@/assets/images/mine_icon_help_manage.webp';
import helpRecord from '@/assets/images/mine_icon_help_record.webp';
import history from '@/assets/images/mine_icon_history.webp';
import sold from '@/assets/images/mine_icon_more.webp';
import order from '@/assets/images/mine_icon_order.webp';
import publish from '@/assets/images/mine_icon_publish.webp';
import wallet from '@/assets/images/mine_icon_wallet.webp';

/** The two cards under the profile, and the round ground of each icon. */
export const shortcuts = [
  { title: '零工闲置', icon: bag, ground: '#f1ecff', route: '/release/employment' },
  { title: '秀刻发布', icon: card, ground: '#fff5da', route: '/square/camera/video' },
];

export const menuItems = [
  { title: '我的活动', icon: activity, route: '/community/activity/my' },
  { title: '关注活动', icon: followActivity, route: '/community/activity/follow' },
  { title: '收藏组织', icon: collectOrg, route: '/community/org/follow' },
  { title: '求助管理', icon: helpManage, route: '/help/manage' },
  { title: '求助记录', icon: helpRecord, route: '/social/assist/record' },
  { title: '我收到的', icon: order, route: '/order/my' },
  { title: '观看历史', icon: history, route: '/watch/history' },
  { title: '我的发布', icon: publish, route: '/mine/publish' },
  { title: '我的钱包', icon: wallet, route: '/wallet/home' },
  { title: '我卖出的', icon: sold, route: '/mine/sold-orders' },
];
