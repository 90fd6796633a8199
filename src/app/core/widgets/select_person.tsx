import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { PagedList } from '@/app/core/utils/paged_list';
import type { MyFriend } from '@/app/data/models/my_friend';
import type { UserInfoModel } from '@/app/data/models/user_info_model';
import { getSquareFriendList } from '@/app/data/providers/square_friend';
import { SearchLine } from './element/search_line';
import { TextController } from './element/text_controller';
import { RadioIcon } from './list_row/radio_icon';
import { PickerPlaceholder, PickerSheet } from './picker_sheet';
import css from './select_person.module.css';
import { EmptyState, ErrorState } from './states';
import { Face } from './user/face';

/**
 * Lets the resident choose one friend and calls `onConfirm` with a list of just that one; not at all when the sheet is
 * closed without a choice. `disabledUsers` are shown but can't be chosen.
 */
export async function showSelectPersonDialog(
  disabledUsers: UserInfoModel[],
  onConfirm: (users: UserInfoModel[]) => void,
) {
  const search = new FriendSearch();
  search.run();
  const chosen = await nav.sheet<MyFriend>((close) => (
    <SelectPerson search={search} disabledUsers={disabledUsers} onSelect={close} />
  ));
  if (chosen) onConfirm([userOf(chosen)]);
}

const userOf = ({ id = 0, nickName, headImage, friendPhone }: MyFriend): UserInfoModel => ({
  userId: id,
  nickName,
  avatar: headImage,
  phone: friendPhone,
});

/** Fetches all friends and filters them by the keyword here, because the server has no search. */
export class FriendSearch {
  readonly keyword = new TextController();
  readonly friends = new PagedList(async () => {
    const keyword = this.keyword.text.trim();
    const { rows } = await getSquareFriendList();
    return {
      rows: rows.filter(
        (friend) => friend.nickName.includes(keyword) || friend.friendPhone.includes(keyword),
      ),
    };
  });

  run = () => this.friends.reload();
}

interface Props {
  search: FriendSearch;
  disabledUsers: UserInfoModel[];
  onSelect: (friend: MyFriend) => void;
}

const SelectPerson = observer(function SelectPerson({ search, disabledUsers, onSelect }: Props) {
  const [selected, setSelected] = useState<MyFriend>();
  const { keyword, friends, run } = search;
  const choose = (friend: MyFriend) => {
    setSelected(friend);
    onSelect(friend);
  };
  return (
    <PickerSheet
      title="选择朋友"
      search={<SearchLine controller={keyword} hintText="请搜索关键字" onSearch={run} look="gray" />}
    >
      <div className={css.friends}>
        {friends.isLoading ? (
          <PickerPlaceholder picture={50} />
        ) : friends.error ? (
          <ErrorState reason={friends.error} onRetry={run} />
        ) : friends.isEmpty ? (
          <EmptyState text="暂无好友" />
        ) : (
          friends.items.map((friend, i) => (
            <FriendRow
              // biome-ignore lint/suspicious/noArrayIndexKey: friends may come without an id
              key={i}
              friend={friend}
              selected={friend === selected}
              disabled={disabledUsers.some(({ userId }) => userId === friend.id)}
              onTap={() => choose(friend)}
            />
          ))
        )}
      </div>
    </PickerSheet>
  );
});

interface RowProps {
  friend: MyFriend;
  selected: boolean;
  disabled: boolean;
  onTap: () => void;
}

const FriendRow = ({ friend, selected, disabled, onTap }: RowProps) => (
  <button
    type="button"
    className={`press ${css.row}`}
    aria-pressed={selected}
    disabled={disabled}
    onClick={onTap}
  >
    <RadioIcon selected={selected} showUnchecked />
    <Face url={friend.headImage} size={50} />
    <span>
      <b className="cut">{friend.nickName}</b>
      {friend.friendPhone && <small className="cut num">{friend.friendPhone}</small>}
    </span>
  </button>
);
