import { useState } from 'react';
import { BackBarWidget } from '@/app/core/widgets/back_bar';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { cityPosts } from '../../home/controllers/city_controller';
import { DataList } from '../../home/widgets/data_list';

/** The posts of the 图文 channel on a page of their own, which the assistant can open. */
export const ImgtListView = () => {
  const [posts] = useState(cityPosts);
  return (
    <div className="screen">
      <BackBarWidget title="图文列表" />
      <ScrollView className="grow" onRefresh={posts.refresh}>
        <DataList posts={posts} />
      </ScrollView>
    </div>
  );
};
