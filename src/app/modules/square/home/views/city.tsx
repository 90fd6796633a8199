import { useController } from '@/app/core/navigation/use_controller';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { CityController } from '../controllers/city_controller';
import { PostCard } from '../widgets/post_card';
import css from './square_home_view.module.css';

/** The posts of the neighbours, the latest first. */
export const City = () => {
  const { posts, open } = useController(CityController);
  return (
    <ScrollView className={`${css.channel} ${css.white}`} onRefresh={posts.refresh}>
      <InfiniteList
        list={posts}
        columns={1}
        gap="var(--s-3)"
        itemBuilder={(post) => <PostCard post={post} onTap={open} />}
      />
    </ScrollView>
  );
};
