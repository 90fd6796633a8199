import { useController } from '@/app/core/navigation/use_controller';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { CityController } from '../controllers/city_controller';
import { DataList } from '../widgets/data_list';
import css from './square_home_view.module.css';

/** The posts of the neighbours, the latest first. */
export const City = () => {
  const { posts } = useController(CityController);
  return (
    <ScrollView className={`${css.channel} ${css.white}`} onRefresh={posts.refresh}>
      <DataList posts={posts} />
    </ScrollView>
  );
};
