import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { SearchBar } from '@/app/core/widgets/search/search_bar';
import { SearchedWords } from '@/app/core/widgets/search/searched_words';
import { MallSearchController } from '../controllers/mall_search_controller';
import { ProductList } from '../widgets/product_list';
import mall from './mall.module.css';
import css from './mall_search_page.module.css';

export const MallSearchPage = observer(function MallSearchPage() {
  const { field, keyword, history, products, searchMallProducts, clearSearchHistories } =
    useController(MallSearchController);
  return (
    <div className={`screen ${css.page}`}>
      <SearchBar controller={field} hint="请输入内容" onSearch={searchMallProducts} />
      {keyword ? (
        <ScrollView className={`grow ${mall.tall}`} onRefresh={products.refresh}>
          <ProductList products={products} />
        </ScrollView>
      ) : (
        <SearchedWords
          title="搜索记录"
          words={history.words}
          onTap={searchMallProducts}
          onForget={clearSearchHistories}
        />
      )}
    </div>
  );
});
