import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { BackButton } from '@/app/core/widgets/back_button';
import { TextField } from '@/app/core/widgets/element/text_field';
import { ProductCard } from '@/app/core/widgets/goods/product_card';
import { Icon } from '@/app/core/widgets/icon';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import find from '@/assets/images/chaxun.svg?raw';
import bin from '@/assets/images/watch_history_delete.svg?raw';
import { MallSearchController } from '../controllers/mall_search_controller';
import { openProduct } from '../open_product';
import css from './mall_search_page.module.css';

export const MallSearchPage = observer(function MallSearchPage() {
  const { field, keyword, products, search } = useController(MallSearchController);
  return (
    <div className={`screen ${css.page}`}>
      <form
        className={css.bar}
        onSubmit={(event) => {
          event.preventDefault();
          (document.activeElement as HTMLElement | null)?.blur();
          search(field.text);
        }}
      >
        <BackButton />
        <div>
          <Icon svg={find} size={18} color="currentColor" />
          <TextField
            controller={field}
            hintText="请输入内容"
            maxLength={30}
            actionKey="search"
            onSubmitted={search}
          />
        </div>
        <button type="submit">搜索</button>
      </form>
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
        <History />
      )}
    </div>
  );
});

const History = observer(function History() {
  const { history, search, forget } = useController(MallSearchController);
  return (
    <section className={css.history}>
      <header>
        <h2>搜索记录</h2>
        {history.length > 0 && (
          <button type="button" className="reach" onClick={forget}>
            <Icon svg={bin} size={18} color="currentColor" />
            清除记录
          </button>
        )}
      </header>
      {history.length === 0 && <p>暂无搜索记录</p>}
      <div>
        {history.map((word) => (
          <button key={word} type="button" className="press cut" onClick={() => search(word)}>
            {word}
          </button>
        ))}
      </div>
    </section>
  );
});
