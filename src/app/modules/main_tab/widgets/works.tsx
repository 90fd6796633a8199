import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { EmptyState } from '@/app/core/widgets/states';
import { MinePageController } from '../controllers/mine_page_controller';
import css from './works.module.css';

interface TabsProps {
  /** Before the category changes, so that the page can put itself in place for it. */
  onChange: () => void;
}

export const CategoryTabs = observer(function CategoryTabs({ onChange }: TabsProps) {
  const { categories, selectedCategory, selectCategory } = useController(MinePageController);
  const choose = (index: number) => {
    if (index !== selectedCategory) onChange();
    selectCategory(index);
  };
  return (
    <div className={css.tabs} role="tablist">
      {categories.map((label, index) => (
        <button
          key={label}
          type="button"
          role="tab"
          aria-selected={index === selectedCategory}
          onClick={() => choose(index)}
        >
          {label}
        </button>
      ))}
    </div>
  );
});

export const WorksGrid = observer(function WorksGrid() {
  const { works, isSwitching, onWorkTap } = useController(MinePageController);
  if (works.length === 0) {
    return (
      <div className={css.empty}>
        <EmptyState text="暂无内容" />
      </div>
    );
  }
  return (
    <div className={css.grid} data-switching={isSwitching || undefined}>
      {works.map((work) => (
        <button
          key={String(work.id)}
          type="button"
          className="press"
          aria-label="作品"
          onClick={() => onWorkTap(work)}
        >
          {work.coverUrl && (
            <img
              src={work.coverUrl}
              alt=""
              decoding="async"
              draggable={false}
              onLoad={(event) => event.currentTarget.setAttribute('data-loaded', '')}
            />
          )}
        </button>
      ))}
    </div>
  );
});

export const LoadMoreFooter = observer(function LoadMoreFooter() {
  const { isLoadingMore, loadMoreFailed, hasMore, retryLoadMore } = useController(MinePageController);
  if (isLoadingMore) {
    return (
      <div className={css.footer} role="status" aria-label="加载中">
        <i className="spin" />
      </div>
    );
  }
  if (loadMoreFailed) {
    return (
      <button type="button" className={css.footer} onClick={retryLoadMore}>
        加载失败，点击重试
      </button>
    );
  }
  return <p className={css.footer}>{hasMore ? '上拉加载更多' : '没有更多了'}</p>;
});
