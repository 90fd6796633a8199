import type { Entry } from '@/app/core/navigation/entry';
import { dial, openNavigation } from '@/app/core/utils/outside_apps';
import { PagedList } from '@/app/core/utils/paged_list';
import { TabLists } from '@/app/core/utils/tab_lists';
import type { LeaderGroup } from '@/app/data/models/group_buying/group_news';
import { getLeaderGroups } from '@/app/data/providers/group_buying';
import { mallTracker } from '../../local_mall_behavior_tracker';

const orders = ['默认', '销量'];

/** A neighbour who buys for the others, and what they have opened groups for. */
export class GroupLeaderController {
  readonly leader: LeaderGroup;
  readonly groups: TabLists<LeaderGroup>;

  constructor(entry: Entry<'/local-mall/groupbuy/leader'>) {
    this.leader = entry.args;
    const { masterId } = this.leader;
    this.groups = new TabLists(
      orders.map((word, i) => ({
        word,
        list: new PagedList((page) => getLeaderGroups(masterId, i + 1, page), { end: 'shortPage' }),
      })),
    );
  }

  choose = (tab: number) => {
    if (tab === this.groups.tab) return;
    mallTracker.recordClick('切换团长商品类型', { id: tab + 1, name: orders[tab] });
    this.groups.select(tab);
  };

  call = () => {
    const { masterId: id, phone } = this.leader;
    mallTracker.recordClick('联系团长', { id, name: phone });
    return dial(phone);
  };

  navigate = () => {
    const { masterId: id, siteName, address, latitude, longitude } = this.leader;
    mallTracker.recordClick('导航到团长自提点', { id, name: siteName });
    return openNavigation({ latitude, longitude, name: siteName || address });
  };
}
