import { makeAutoObservable } from 'mobx';
import { nav } from '@/app/core/navigation/navigator';
import { stopIfLeft } from '@/app/core/navigation/stop_if_left';
import { comingSoon } from '@/app/core/utils/coming_soon';
import { once } from '@/app/core/utils/once';
import { toast } from '@/app/core/widgets/toast';
import { getCurrentSignIn, signedInStates } from '@/app/data/providers/community_life';

interface CommunityMessageItem {
  title: string;
  content: string;
  time: string;
  unread: number;
  kind: 'notice' | 'service' | 'group';
}

const builtIn: CommunityMessageItem[] = [
  {
    title: '消息提醒',
    content: '您发布的的XXXX活动审核通过，快去查看吧，',
    time: '1天前',
    unread: 10,
    kind: 'notice',
  },
  {
    title: '澄屿坊公益服务中心',
    content: '咨询一下活动详情在吗',
    time: '1天前',
    unread: 10,
    kind: 'service',
  },
  {
    title: '慰问孤寡老人，暖冬温暖',
    content: '咨询一下活动详情在吗',
    time: '1天前',
    unread: 10,
    kind: 'group',
  },
];

const notTakingPart = 1;

export class CommunityLifeShellController {
  /** 0 the charity home, 1 messages. */
  tab = 0;
  unreadCount = 10;
  messages = builtIn;

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  changeTab(tab: number) {
    this.tab = tab;
  }

  clearUnread() {
    this.messages = this.messages.map((message) => ({ ...message, unread: 0 }));
    this.unreadCount = 0;
    toast('未读已清除');
  }

  onTapMessage() {
    toast(comingSoon);
  }

  /** Opens the sign-in page of the resident's current activity, or its status page once they have signed in. */
  onTapSign = once(async () => {
    const { activityId, checkState, checkTime } = await stopIfLeft(getCurrentSignIn());
    if (checkState === notTakingPart) return toast('未参加任何活动');
    const args = activityId > 0 ? { activityId: String(activityId), checkTime } : undefined;
    const page = signedInStates.includes(checkState) ? 'SigningInStatus' : 'ClickSignInButton';
    nav.push(`/square/community/communityActivity${page}`, args);
  });
}
