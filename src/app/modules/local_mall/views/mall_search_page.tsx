import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { ProductCard } from '@/app/core/widgets/goods/product_card';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { SearchBar } from '@/app/core/widgets/search/search_bar';
import { SearchedWords } from '@/app/core/widgets/search/searched_words';
import { EmptyState } from '@/app/core/widgets/states';
import { MallSearchController } from '../controllers/mall_search_controller';
import { openProduct } from '../open_product';
import css from './mall_search_page.module.css';

export const MallSearchPage = observer(function MallSearchPage() {
  const { field, keyword, history, products, search, forget } = useController(MallSearchController);
  return (
    <div className={`screen ${css.page}`}>
      <SearchBar controller={field} hint="请输入内容" onSearch={search} />
      {keyword ? (
        <ScrollView className="grow" onRefresh={products.refresh}>
          <InfiniteList
            list={products}
            gap="var(--s-3)"
            empty={<EmptyState text={`没有找到“${keyword}”，换个词试试`} />}
            itemBuilder={(product) => <ProductCard product={product} onTap={() => openProduct(product)} />}
          />
        </ScrollView>
      ) : (
        <SearchedWords title="搜索记录" words={history} onTap={search} onForget={forget} />
      )}
    </div>
  );
});
