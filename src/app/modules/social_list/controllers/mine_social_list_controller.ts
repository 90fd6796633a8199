import type { Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { PagedList } from '@/app/core/utils/paged_list';
import type { SocialContactModel } from '@/app/data/models/social_contact_model';
import { getMutualFollowList, getMyFollowerList, getMyFollowingList } from '@/app/data/providers/mine';
import { reactions } from '@/app/data/services/reactions';

const lists = {
  mutual: { label: '互关', fetch: getMutualFollowList },
  following: { label: '关注', fetch: getMyFollowingList },
  followers: { label: '粉丝', fetch: getMyFollowerList },
};
export type MineSocialListType = keyof typeof lists;

/** The people whom the resident follows, their followers, or those who are both. */
export class MineSocialListController {
  readonly label: string;
  readonly people: PagedList<SocialContactModel>;
  /** The server sends all of them at once; the page shows them bit by bit. */
  private all: SocialContactModel[] = [];
  private readonly fetch: () => Promise<SocialContactModel[]>;

  constructor({ args }: Entry<'/mine/social-list'>) {
    const { label, fetch } = lists[args ?? 'mutual'] ?? lists.mutual;
    this.label = label;
    this.fetch = () => reactions.fetchAfterFollows(fetch);
    const renew = async () => {
      this.all = await this.fetch();
    };
    let renewed = Promise.resolve();
    const fetchPage = async (page: number, size: number) => {
      if (page === 1) renewed = renew();
      // A retry requests all shown pages at once. They have to come from the same answer.
      await (page === 1 ? renewed : renewed.catch(() => undefined));
      return { rows: this.all.slice((page - 1) * size, page * size), total: this.all.length };
    };
    this.people = new PagedList(fetchPage, { size: 20 });
  }

  async openProfile({ id }: SocialContactModel) {
    await nav.push('/user/follow', id);
    // The resident may have followed or unfollowed people there. A list that goes on keeps its length, so that it
    // doesn't jump.
    this.all = await this.fetch().catch(() => this.all);
    const { items, hasMore } = this.people;
    this.people.items = hasMore ? this.all.slice(0, items.length) : this.all;
  }
}
