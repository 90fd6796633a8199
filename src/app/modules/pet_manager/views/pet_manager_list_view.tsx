/*
 * Holds the list pages reached from the assistant's home, along with the add button they share
 * with the friend search. The loaded lists go through `ListPage`, which handles loading, emptiness
 * and refreshing, while each view supplies its data, its rows and the effect that starts loading.
 * Contacts and messages both come from PetManagerController. The fixed lists bypass all this and
 * draw their rows from a constant.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { onReturn } from '@/app/core/navigation/on_return';
import { useController, useEntry } from '@/app/core/navigation/use_controller';
import type { Json } from '@/app/core/utils/json_value';
import type { Loaded } from '@/app/core/utils/loaded';
import { maskPhoneNumber } from '@/app/core/utils/phone_number';
import { textRule } from '@/app/core/utils/readers';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Icon } from '@/app/core/widgets/icon';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { Masonry } from '@/app/core/widgets/masonry';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState, LoadingState } from '@/app/core/widgets/states';
import notify from '@/assets/images/pet/ic_sys_notify.svg?raw';
import { PetManagerController } from '../controllers/pet_manager_controller';
import { shownTime } from '../data/shown_time';
import { FindFriends } from '../widgets/find_friends';
import { PetContactTile } from '../widgets/pet_contact_tile';
import css from './pet_manager_list_view.module.css';

/**
 * What a view must supply for its list page. `of` carries both the items and their loading state,
 * and `children` is a function that draws one item, not ready-made elements.
 */
interface ListProps<T> {
  title: string;
  emptyText: string;
  of: Loaded<T[]>;
  /** By default, only this list is reloaded. */
  onRefresh?: () => Promise<unknown>;
  children: (item: T) => ReactNode;
  /** Shown in an empty list, for example a button to add friends. */
  onward?: ReactNode;
}

const ListPage = observer(function ListPage<T>(props: ListProps<T>) {
  // The default applies only when `onRefresh` is left out. A view whose list is loaded by a wider
  // call passes that call, so pulling down does the same as opening the page.
  const { title, emptyText, of, onRefresh = of.refresh, children, onward } = props;
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title={title} />
      <ScrollView className={`grow ${css.list}`} onRefresh={onRefresh}>
        <LoadedView of={of} loading={<LoadingState shape="people" />}>
          {(items) =>
            items.length > 0 ? (
              <Masonry items={items} gap={10} itemBuilder={children} />
            ) : (
              <EmptyState text={emptyText}>{onward}</EmptyState>
            )
          }
        </LoadedView>
      </ScrollView>
    </div>
  );
});

/**
 * `isAdded` both changes the label and disables the button, so `onTap` can't be triggered by a
 * click once it is true. The button keeps no state: it changes only when its parent draws it with
 * a new value.
 */
interface AddButtonProps {
  isAdded: boolean;
  onTap: () => void;
}

export const AddButton = ({ isAdded, onTap }: AddButtonProps) => (
  <button
    type="button"
    className={`btn mini ${isAdded ? '' : 'line'} ${css.add}`}
    disabled={isAdded}
    onClick={onTap}
  >
    {isAdded ? '已添加' : '添加'}
  </button>
);

/**
 * Lists friend requests. Tapping the button hands the request's id to
 * `retrievePendingFriendRequests`, and the row counts as added once `accepted` holds that id.
 * These are ids of requests, not of people, unlike the ones FollowersView checks.
 */
export const NewFriendsView = observer(function NewFriendsView() {
  const { contacts } = useController(PetManagerController);
  const entry = useEntry();
  // Loads on opening and again on each return to this entry. What `onReturn` gives back is passed
  // to React as the cleanup, so the listener must end through it when the page goes away.
  useEffect(() => {
    contacts.getFriendRequestList();
    return onReturn(entry, contacts.getFriendRequestList);
  }, [contacts, entry]);
  return (
    <ListPage
      title="新的朋友"
      emptyText="暂无好友申请"
      of={contacts.requests}
      onRefresh={contacts.getFriendRequestList}
      onward={<FindFriends />}
    >
      {(request) => (
        <div className="card">
          <PetContactTile
            title={request.fromUserNickName}
            subtitle={maskPhoneNumber(request.fromUserPhone)}
            avatarUrl={request.fromUserAvatar}
          >
            <AddButton
              isAdded={contacts.accepted.has(request.id)}
              onTap={() => contacts.retrievePendingFriendRequests(request.id)}
            />
          </PetContactTile>
        </div>
      )}
    </ListPage>
  );
});

/**
 * Lists followers and lets the resident ask them to be friends. A follower counts as added when
 * already asked or already a friend, so the requested ids and the friends matter here as much as
 * the followers do.
 */
export const FollowersView = observer(function FollowersView() {
  const { contacts } = useController(PetManagerController);
  useEffect(() => {
    // The whole of the contacts is loaded, not just `followers`, and pulling to refresh does the
    // same.
    contacts.loadContacts();
  }, [contacts]);
  return (
    <ListPage
      title="关注我"
      emptyText="暂无关注消息"
      of={contacts.followers}
      onRefresh={contacts.loadContacts}
    >
      {(person) => (
        <div className="card">
          <PetContactTile
            title={person.name}
            subtitle={maskPhoneNumber(person.subtitle)}
            avatarUrl={person.avatar}
          >
            <AddButton
              isAdded={contacts.requestedIds.has(person.id) || contacts.isFriend(person.id)}
              onTap={() => contacts.requestFriend(person.id)}
            />
          </PetContactTile>
        </div>
      )}
    </ListPage>
  );
});

/**
 * Lists the groups and opens a group's chat on a tap, passing the group itself as the argument of
 * the route. The line below the name is the group's notice, or its last message when the notice is
 * empty. No `onRefresh` is given, so pulling down reloads just this list.
 */
export const GroupsView = observer(function GroupsView() {
  const { messages } = useController(PetManagerController);
  const entry = useEntry();
  useEffect(() => {
    messages.groups.refresh();
    // A group may have been left or renamed meanwhile.
    return onReturn(entry, () => messages.groups.refresh());
  }, [messages, entry]);
  return (
    <ListPage
      title="群组"
      emptyText="暂无群组"
      of={messages.groups}
      onward={
        <button type="button" className="btn low" onClick={() => nav.push('/pet-manager/group-create')}>
          创建群组
        </button>
      }
    >
      {(group) => (
        <div className="card">
          <PetContactTile
            title={group.name}
            subtitle={group.notice || group.lastMessage}
            avatarUrl={group.avatar}
            onTap={() => nav.push('/pet-manager/private-chat', group)}
          />
        </div>
      )}
    </ListPage>
  );
});

/**
 * Builds readers for untyped JSON: called with field names it gives a function, which is then
 * called with the notice. That is why uses below have two pairs of brackets.
 */
const text = textRule({ pick: 'filled' });

export const NoticesView = observer(function NoticesView() {
  const { messages } = useController(PetManagerController);
  useEffect(() => {
    // Marking as read and reloading are both started when the page opens, and neither waits for
    // the other to finish.
    messages.markSystemNotificationsRead();
    messages.notices.refresh();
  }, [messages]);
  return (
    <ListPage title="系统通知" emptyText="暂无通知" of={messages.notices}>
      {(notice) => <NoticeCard notice={notice} />}
    </ListPage>
  );
});

/**
 * Takes a notice as raw JSON, so each value is read by field name. The content and the time accept
 * two names each, and a notice without a title gets the page's general heading.
 */
const NoticeCard = observer(({ notice }: { notice: Json }) => (
  <article className={`card ${css.notice}`}>
    <Icon svg={notify} color="var(--teal)" />
    <div className="grow">
      <b>{text('title')(notice) || '系统通知'}</b>
      <p>{text('content', 'message')(notice)}</p>
      <time className="num">{shownTime(text('createTime', 'time')(notice))}</time>
    </div>
  </article>
));

/** Placeholder pages: they only name what they will contain. */
const fixedLists = {
  petRecords: {
    title: '宠物记录',
    rows: [
      ['我的宠物', '暂无宠物档案，点击完善基础信息'],
      ['健康记录', '体重、疫苗、驱虫、就诊记录'],
    ],
  },
  scenic: {
    title: '景点推荐',
    rows: [
      ['宠物友好景点', '支持宠物同行的周边景点推荐'],
      ['周边公园', '适合遛宠与休闲'],
    ],
  },
  activities: { title: '社区活动', rows: [['社区活动', '宠物友好活动、公益活动与邻里活动']] },
  order: { title: '宠物点单', rows: [['宠物点单', '宠物用品、服务与支付确认']] },
  settings: {
    title: '设置',
    rows: [
      ['语音设置', '播报、语音输入与设备设置'],
      ['权限设置', '相机、相册、麦克风、通知权限'],
    ],
  },
  notifications: { title: '系统通知', rows: [] },
};
/**
 * Derived from the keys of the constant, so a new entry there can be used as a name at once and a
 * misspelt one fails to compile.
 */
export type FixedList = keyof typeof fixedLists;

/**
 * Makes a page component for one fixed list. Call it once, outside any component: each call
 * returns a new function, which React treats as a different component and would mount afresh.
 */
export const fixedListView = (name: FixedList) => () => {
  // The headings serve as keys, so they must differ within a list. A list without rows, such as
  // `notifications`, shows only its title bar. Inside the row callback `text` is the row's second
  // entry and hides the JSON reader of the same name.
  const { title, rows } = fixedLists[name];
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title={title} />
      <ScrollView className={`grow ${css.list}`}>
        {rows.map(([heading = '', text]) => (
          <div key={heading} className="card">
            <PetContactTile title={heading} subtitle={text}>
              <AddButton isAdded={false} onTap={() => {}} />
            </PetContactTile>
          </div>
        ))}
      </ScrollView>
    </div>
  );
};
