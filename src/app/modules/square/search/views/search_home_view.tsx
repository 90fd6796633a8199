import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { HeaderBg } from '@/app/core/widgets/header_bg';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { LoadingState } from '@/app/core/widgets/states';
import { usePartsAutoRetry } from '@/app/core/widgets/use_auto_retry';
import { SearchHomeController } from '../controllers/search_home_controller';
import css from '../widgets/search.module.css';
import { TopBar } from '../widgets/top_bar';

/** Where a search of the square begins. */
export const SearchHomeView = observer(function SearchHomeView() {
  const { text, history, hotWords, handleSearchTap, refreshData } = useController(SearchHomeController);
  usePartsAutoRetry([history]);
  return (
    <div className={`screen ${css.page}`}>
      <HeaderBg />
      <TopBar controller={text} onSearch={() => handleSearchTap()} />
      <ScrollView className={`grow ${css.panel}`} onRefresh={refreshData}>
        <h2>我的搜索</h2>
        <div className={css.words}>
          {history.value?.map((word) => (
            <button key={word} type="button" className="reach" onClick={() => handleSearchTap(word)}>
              <span className="cut">{word}</span>
            </button>
          ))}
          {history.value?.length === 0 && <small>搜过的词会留在这里</small>}
          {!history.value && history.error && <small>没能读到搜过的词，下拉再试一次</small>}
        </div>
        <section className={css.hot}>
          <h2>热门搜索</h2>
          <LoadedView of={hotWords} loading={<LoadingState shape="words" />}>
            {(words) => (
              <ol>
                {words.map((word, i) => (
                  <li key={word}>
                    <button type="button" className="press" onClick={() => handleSearchTap(word)}>
                      <b className="num">{i + 1}</b>
                      <span className="cut">{word}</span>
                    </button>
                  </li>
                ))}
              </ol>
            )}
          </LoadedView>
        </section>
      </ScrollView>
    </div>
  );
});
