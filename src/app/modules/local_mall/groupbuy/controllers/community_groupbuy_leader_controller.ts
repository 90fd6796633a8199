import type { Entry } from '@/app/core/navigation/entry';
import { dial, openOnMap } from '@/app/core/utils/outside_apps';
import { PagedList } from '@/app/core/utils/paged_list';
import { TabLists } from '@/app/core/utils/tab_lists';
import type { CommunityGroupbuyRecentModel } from '@/app/data/models/groupbuy/groupbuy_portal';
import { getCommunityGroupbuyListByLeader } from '@/app/data/providers/community_groupbuy';
import { mallTracker } from '../../local_mall_behavior_tracker';

const orders = ['默认', '销量'];
/** The names of the two tabs in the usage statistics. */
const counted = ['进行中', '已结束'];

/** A group leader (团长), who buys for the neighbours, with the groups that they have opened. */
export class CommunityGroupbuyLeaderController {
  readonly leader: CommunityGroupbuyRecentModel;
  readonly products: TabLists<CommunityGroupbuyRecentModel>;

  constructor(entry: Entry<'/local-mall/groupbuy/leader'>) {
    this.leader = entry.args;
    const { groupMasterId } = this.leader;
    this.products = new TabLists(
      orders.map((word, i) => ({
        word,
        list: new PagedList((page) => getCommunityGroupbuyListByLeader(groupMasterId, i + 1, page), {
          end: 'shortPage',
        }),
      })),
    );
  }

  selectType = (tab: number) => {
    if (tab === this.products.tab) return;
    mallTracker.recordClick('切换团长商品类型', { id: tab + 1, name: counted[tab] });
    this.products.select(tab);
  };

  callLeader = () => {
    const { groupMasterId: id, phone } = this.leader;
    if (phone) mallTracker.recordClick('联系团长', { id, name: phone });
    return dial(phone);
  };

  navigate = () => {
    const { groupMasterId: id, siteName, address, latitude, longitude } = this.leader;
    if (latitude && longitude) mallTracker.recordClick('导航到团长自提点', { id, name: siteName });
    return openOnMap({ latitude, longitude, name: siteName || address });
  };
}
