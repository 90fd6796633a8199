import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { FilterBar } from '@/app/core/widgets/filter_bar';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import { Tabs } from '@/app/core/widgets/tabs';
import page from '../../views/mall.module.css';
import {
  flashSorts,
  LocalMallGroupbuySkillListController,
} from '../controllers/local_mall_groupbuy_skill_list_controller';
import { DealRow } from '../widgets/deal_row';
import css from './community_groupbuy_order_view.module.css';

export const LocalMallGroupbuySkillListView = observer(function FlashSalesView() {
  const { categories, classId, onCategoryTap, sort, selectSort, products, refreshData } = useController(
    LocalMallGroupbuySkillListController,
  );
  return (
    <div className={`screen ${page.page}`}>
      <CommonAppBar title="特价秒杀" />
      <div className={css.words}>
        <Tabs
          words={categories.map(({ name }) => name || '分类')}
          chosen={categories.findIndex(({ id }) => id === classId)}
          onChoose={(tab) => categories[tab] && onCategoryTap(categories[tab])}
        />
      </div>
      <FilterBar filters={[{ name: '默认排序', options: flashSorts, chosen: sort, onChoose: selectSort }]} />
      <ScrollView className="grow" onRefresh={refreshData}>
        <InfiniteList
          list={products}
          columns={1}
          empty={<EmptyState text="暂无秒杀商品" />}
          itemBuilder={(product) => <DealRow product={product} action="查看秒杀商品" buy="马上抢" />}
        />
      </ScrollView>
    </div>
  );
});
