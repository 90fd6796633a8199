import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { FilterBar } from '@/app/core/widgets/filter_bar';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import { Tabs } from '@/app/core/widgets/tabs';
import page from '../../views/mall.module.css';
import { FlashSalesController, flashSorts } from '../controllers/flash_sales_controller';
import { DealRow } from '../widgets/deal_row';
import css from './group_orders_view.module.css';

export const FlashSalesView = observer(function FlashSalesView() {
  const { categories, classId, choose, sort, sortBy, products, refresh } =
    useController(FlashSalesController);
  return (
    <div className={`screen ${page.page}`}>
      <CommonAppBar title="特价秒杀" />
      <div className={css.words}>
        <Tabs
          words={categories.map(({ name }) => name || '分类')}
          chosen={categories.findIndex(({ id }) => id === classId)}
          onChoose={(tab) => categories[tab] && choose(categories[tab])}
        />
      </div>
      <FilterBar filters={[{ name: '默认排序', options: flashSorts, chosen: sort, onChoose: sortBy }]} />
      <ScrollView className="grow" onRefresh={refresh}>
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
