import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Icon } from '@/app/core/widgets/icon';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { RadioIcon } from '@/app/core/widgets/list_row/radio_icon';
import { NetImage } from '@/app/core/widgets/net_image';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState, LoadingState } from '@/app/core/widgets/states';
import { Tabs } from '@/app/core/widgets/tabs';
import cross from '@/assets/images/icon_white_close.svg?raw';
import bin from '@/assets/images/watch_history_delete.svg?raw';
import find from '@/assets/images/watch_history_search.svg?raw';
import { WatchHistoryController } from '../controllers/watch_history_controller';
import { AuthorRow } from '../widgets/author_row';
import css from './watch_history_view.module.css';

export const WatchHistoryView = observer(function WatchHistoryView() {
  const { tabs, tab, selectTab, isEditing } = useController(WatchHistoryController);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="观看历史" actions={<Actions />} />
      <Tabs words={tabs} chosen={tab} onChoose={selectTab}>
        {(of) => (of === 0 ? <Authors /> : <Videos />)}
      </Tabs>
      {isEditing && <EditBar />}
    </div>
  );
});

const Actions = observer(function Actions() {
  const history = useController(WatchHistoryController);
  if (history.isEditing) {
    return (
      <button type="button" data-deliberate onClick={history.stopEditing}>
        取消
      </button>
    );
  }
  return (
    <>
      <button type="button" aria-label="搜索" onClick={history.search}>
        <Icon svg={find} size={18} />
      </button>
      <button
        type="button"
        aria-label={history.tab === 0 ? '删除记录' : '清空记录'}
        onClick={history.tab === 0 ? history.startEditing : history.clearCurrent}
      >
        <Icon svg={bin} size={18} />
      </button>
    </>
  );
});

const Authors = observer(function Authors() {
  const { authors, authorRows, refresh } = useController(WatchHistoryController);
  return (
    <ScrollView className={`grow ${css.list}`} onRefresh={refresh}>
      <Keyword of={0} />
      <InfiniteList
        list={authors}
        rows={authorRows}
        columns={1}
        gap={0}
        empty={<Nothing of={0} />}
        loading={<LoadingState shape="people" />}
        itemBuilder={(row) =>
          'title' in row ? <h2 className={css.day}>{row.title}</h2> : <AuthorRow author={row} />
        }
      />
    </ScrollView>
  );
});

const Videos = observer(function Videos() {
  const { videos, refresh, openVideo } = useController(WatchHistoryController);
  return (
    <ScrollView className={`grow ${css.list}`} onRefresh={refresh}>
      <Keyword of={1} />
      <InfiniteList
        list={videos}
        columns={3}
        gap={5}
        empty={<Nothing of={1} />}
        itemBuilder={(video) => (
          <button type="button" className={`press ${css.video}`} onClick={() => openVideo(video)}>
            <NetImage url={video.coverUrl} width="100%" height="100%" />
            <span className="cut">{video.title || video.description}</span>
          </button>
        )}
      />
    </ScrollView>
  );
});

/** The word that the list is searched for. A tap shows the whole list again. */
const Keyword = observer(function Keyword({ of }: { of: number }) {
  const { keywords, endSearch } = useController(WatchHistoryController);
  const word = keywords[of];
  if (!word) return null;
  return (
    <button
      type="button"
      className={`press ${css.keyword}`}
      aria-label={`结束搜索${word}`}
      onClick={endSearch}
    >
      <span className="cut">{word}</span>
      <Icon svg={cross} color="currentColor" />
    </button>
  );
});

const Nothing = observer(function Nothing({ of }: { of: number }) {
  const word = useController(WatchHistoryController).keywords[of];
  return <EmptyState text={word ? `没有找到“${word}”，换个词试试` : '暂无观看历史'} />;
});

const EditBar = observer(function EditBar() {
  const { isAllSelected, toggleSelectAll, deleteSelected } = useController(WatchHistoryController);
  return (
    <footer className={css.edit}>
      <button type="button" className="reach" aria-pressed={isAllSelected} onClick={toggleSelectAll}>
        <RadioIcon selected={isAllSelected} showUnchecked />
        全选
      </button>
      <div>
        <PrimaryBtn size="middle" text="删除" onTap={deleteSelected} />
      </div>
    </footer>
  );
});
