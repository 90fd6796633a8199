import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { SearchBar } from '@/app/core/widgets/search/search_bar';
import { SearchedWords } from '@/app/core/widgets/search/searched_words';
import { WatchHistorySearchController } from '../controllers/watch_history_search_controller';

export const WatchHistorySearchView = observer(function WatchHistorySearchView() {
  const { field, history, submitSearch: search } = useController(WatchHistorySearchController);
  return (
    <div className="screen">
      <SearchBar controller={field} hint="请搜索关键词" onSearch={search} />
      <SearchedWords title="我的搜索" words={history.words} onTap={search} />
    </div>
  );
});
