/*
 * Searches for people by phone number or nickname and offers to add them as friends. The search
 * and its results belong to this page's controller, while the contacts, which tell who is already
 * a friend or has been asked, come from PetManagerController. Both meet in the add button of each
 * result.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useController } from '@/app/core/navigation/use_controller';
import { maskPhoneNumber } from '@/app/core/utils/phone_number';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState, LoadingState } from '@/app/core/widgets/states';
import { PetManagerAddFriendController } from '../controllers/pet_manager_add_friend_controller';
import { PetManagerController } from '../controllers/pet_manager_controller';
import { PetContactTile } from '../widgets/pet_contact_tile';
import { SearchField } from '../widgets/search_field';
import css from './pet_manager_add_friend_view.module.css';
import { AddButton } from './pet_manager_list_view';

export const PetManagerAddFriendView = observer(function PetManagerAddFriendView() {
  // `results` is empty until there is a search to show, and the page then displays a hint. That is
  // kept apart from a finished search that found nobody, which has its own text.
  const { keyword, results, search, add } = useController(PetManagerAddFriendController);
  // `add` is given these contacts along with the person. A button counts as added when the id is
  // among the requested ones or is a friend's, so it is disabled for a pending request too.
  const { contacts } = useController(PetManagerController);
  useEffect(() => {
    // Reloads the friends when the page opens, since `isFriend` decides which results can still be
    // added.
    contacts.friends.refresh();
  }, [contacts]);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="加好友" />
      <div className={css.search}>
        <SearchField controller={keyword} hintText="手机号 / 昵称" onSearch={search} />
        <button type="button" className="btn mid" onClick={search}>
          搜索
        </button>
      </div>
      <ScrollView className="grow">
        {results ? (
          <LoadedView of={results} loading={<LoadingState shape="people" />}>
            {(people) =>
              people.length > 0 ? (
                people.map((person) => (
                  <PetContactTile
                    key={person.id}
                    title={person.name || '未知用户'}
                    subtitle={maskPhoneNumber(person.subtitle)}
                    avatarUrl={person.avatar}
                  >
                    <AddButton
                      isAdded={contacts.requestedIds.has(person.id) || contacts.isFriend(person.id)}
                      onTap={() => add(person, contacts)}
                    />
                  </PetContactTile>
                ))
              ) : (
                <EmptyState text="该用户不存在" />
              )
            }
          </LoadedView>
        ) : (
          <EmptyState text="输入手机号或昵称搜索好友" />
        )}
      </ScrollView>
    </div>
  );
});
