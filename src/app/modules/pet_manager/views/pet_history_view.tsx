/*
 * Lists earlier conversations with a search field, and lets each one be opened or deleted. The
 * page and its rows take what they need from PetHistoryController, so a row gets only its item as
 * a prop. One action, `search`, serves submitting the keyword, pulling to refresh and retrying
 * after a failure.
 */
import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { addDays, hourText, isSameDay, today, weekDays } from '@/app/core/utils/days';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { SearchLine } from '@/app/core/widgets/element/search_line';
import { FallbackPicture } from '@/app/core/widgets/fallback_picture';
import { Icon } from '@/app/core/widgets/icon';
import { Masonry } from '@/app/core/widgets/masonry';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState, ErrorState, LoadingState } from '@/app/core/widgets/states';
import { SwipeRow } from '@/app/core/widgets/swipe_row';
import mascot from '@/assets/images/pet/ic_mascot_chat.webp';
import pinned from '@/assets/images/pet/ic_pinned.svg?raw';
import { historyTitle, PetHistoryController } from '../controllers/pet_history_controller';
import type { PetAiHistoryItem } from '../data/pet_assistant_models';
import css from './pet_history_view.module.css';

/** The hour of today, the weekday of the last week, else the day. */
function timeOf(time?: Date): string {
  // A conversation without a last message time gets an empty label.
  if (!time) return '';
  const now = today();
  if (isSameDay(time, now)) return hourText(time);
  // Going back 6 days rather than 7 keeps weekdays unambiguous: on a Wednesday the range starts on
  // Thursday, so no label can mean last Wednesday. Times after `now` on a later day fail the
  // second test and get a date. `getDay` counts from Sunday as 0, so `weekDays` must start with
  // Sunday.
  if (time >= addDays(now, -6) && time < now) return `周${weekDays[time.getDay()]}`;
  // `getMonth` counts from 0, so 5 March gives 2 + 1 and reads "3-5". The year is left out.
  return `${time.getMonth() + 1}-${time.getDate()}`;
}

/** Earlier conversations with the assistant. */
export const PetHistoryView = observer(function PetHistoryView() {
  // `shown` is tested before the failure, so a list that is there stays visible even when a later
  // search fails. An empty array still counts as a list and leads to the empty text, which depends
  // on whether the keyword field is blank at that moment. The loading state is left for when there
  // is neither a list nor a failure.
  const { keyword, shown, history, search } = useController(PetHistoryController);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="宠物历史记录" />
      <div className={css.search}>
        <SearchLine controller={keyword} hintText="请搜索关键字" onSearch={search} submits look="gray" />
      </div>
      <ScrollView className="grow" onRefresh={search}>
        {shown ? (
          shown.length > 0 ? (
            <Masonry
              items={shown.map((item) => ({ id: item.conversationId, item }))}
              itemBuilder={({ item }) => <Conversation item={item} />}
            />
          ) : (
            <EmptyState text={keyword.text.trim() ? '暂无搜索结果' : '暂无历史记录'} />
          )
        ) : history.failure ? (
          <ErrorState reason={history.failure} onRetry={search} />
        ) : (
          <LoadingState shape="people" />
        )}
      </ScrollView>
    </div>
  );
});

/**
 * The unread badge is hidden at 0, shows the number up to 99 and reads "99+" from 100 on, which
 * keeps its width bounded.
 */
const Conversation = observer(function Conversation({ item }: { item: PetAiHistoryItem }) {
  const { open, remove } = useController(PetHistoryController);
  return (
    <div className={css.conversation}>
      <SwipeRow onTap={() => open(item)} onDelete={() => remove(item)}>
        <span className="row">
          <FallbackPicture className="face" src={item.targetAvatar} fallback={mascot} />
          <span className="grow">
            <span className={css.title}>
              <b className="t cut">{historyTitle(item)}</b>
              {item.isPinned && <Icon svg={pinned} size={14} color="var(--teal)" />}
            </span>
            <span className="s cut">{item.lastMessageContent || '暂无消息'}</span>
          </span>
          <span className={css.news}>
            <time className="num">{timeOf(item.lastMessageTime)}</time>
            {item.unreadCount > 0 && (
              <i className="badge num">{item.unreadCount > 99 ? '99+' : item.unreadCount}</i>
            )}
          </span>
        </span>
      </SwipeRow>
    </div>
  );
});
