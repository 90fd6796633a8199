import { nav } from '@/app/core/navigation/navigator';
import type { PagedList } from '@/app/core/utils/paged_list';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import type { ImgtItemModel } from '@/app/data/models/imgt_item_model';
import { PostCard } from './post_card';

/** Passes the whole post, so that the page can show it at once. The `id` is for the report of the visit. */
const open = (item: ImgtItemModel) => nav.push('/imgt/detail', { id: item.id, item });

export const DataList = ({ posts }: { posts: PagedList<ImgtItemModel> }) => (
  <InfiniteList
    list={posts}
    columns={1}
    gap="var(--s-3)"
    itemBuilder={(post) => <PostCard post={post} onTap={open} />}
  />
);
