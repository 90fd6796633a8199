import { useController } from '@/app/core/navigation/use_controller';
import { Block } from '@/app/core/widgets/block';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { ReviewItem } from '@/app/core/widgets/goods/review_item';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import { MallShopCommentListController } from '../controllers/mall_shop_comment_list_controller';
import css from './mall.module.css';

export const MallShopCommentListPage = () => {
  const { reviews } = useController(MallShopCommentListController);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="评价列表" />
      <ScrollView className="grow" onRefresh={reviews.refresh}>
        <Block className={css.reviews}>
          <InfiniteList
            list={reviews}
            columns={1}
            gap={0}
            empty={<EmptyState text="暂无评论" />}
            itemBuilder={(review) => <ReviewItem {...review} text={review.text || '用户未填写评价内容'} />}
          />
        </Block>
      </ScrollView>
    </div>
  );
};
