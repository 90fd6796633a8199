import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { Chips } from '@/app/core/widgets/chips';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Icon } from '@/app/core/widgets/icon';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { askOption } from '@/app/core/widgets/option_sheet';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import arrow from '@/assets/images/arrow_down.svg?raw';
import page from '../../views/mall.module.css';
import {
  flashSorts,
  LocalMallGroupbuySkillListController,
} from '../controllers/local_mall_groupbuy_skill_list_controller';
import { GroupbuySkillProductCard } from '../widgets/groupbuy_skill_product_card';
import css from './local_mall_groupbuy_skill_list_view.module.css';

export const LocalMallGroupbuySkillListView = observer(function LocalMallGroupbuySkillListView() {
  const { categories, classId, onCategoryTap, sort, selectSort, products, refreshData } = useController(
    LocalMallGroupbuySkillListController,
  );
  const chooseSort = async () => {
    const value = await askOption({ title: '请选择排序类型', options: flashSorts, chosen: sort });
    if (value !== undefined) selectSort(value);
  };
  return (
    <div className={`screen ${page.page}`}>
      <CommonAppBar title="特价秒杀" />
      <div className={css.filters}>
        <Chips
          words={categories.map(({ name }) => name || '分类')}
          chosen={categories.findIndex(({ id }) => id === classId)}
          onChoose={(tab) => categories[tab] && onCategoryTap(categories[tab])}
        />
        <button type="button" className="press" onClick={chooseSort}>
          {flashSorts.find(({ value }) => value === sort)?.label}
          <Icon svg={arrow} color="currentColor" />
        </button>
      </div>
      <ScrollView className="grow" onRefresh={refreshData}>
        <InfiniteList
          list={products}
          columns={1}
          empty={<EmptyState text="暂无秒杀商品" />}
          itemBuilder={(product) => <GroupbuySkillProductCard product={product} />}
          errorTexts={{ title: '秒杀商品加载失败', retryText: '重新加载' }}
        />
      </ScrollView>
    </div>
  );
});
