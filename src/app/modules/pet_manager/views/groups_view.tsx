/*
 * Draws the three screens around a group chat: picking members, filling in a new group's details,
 * and viewing or changing an existing group. Each screen takes its state and actions from its own
 * controller and is an observer, so it is drawn again when observable state it reads changes. The
 * two form screens share the member strip, the fields and the save button. They differ in that
 * creation has its members at hand as an array, while settings puts a loaded list in front of the
 * form.
 */
import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { SearchLine } from '@/app/core/widgets/element/search_line';
import { FallbackPicture } from '@/app/core/widgets/fallback_picture';
import { RadioIcon } from '@/app/core/widgets/list_row/radio_icon';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { Masonry } from '@/app/core/widgets/masonry';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState, LoadingState } from '@/app/core/widgets/states';
import small from '@/assets/images/pet/ic_mascot_small.webp';
import { friendName, GroupCreateController } from '../controllers/group_create_controller';
import { GroupCreateInfoController } from '../controllers/group_create_info_controller';
import { GroupSettingsController } from '../controllers/group_settings_controller';
import { FindFriends } from '../widgets/find_friends';
import { GroupFields, MemberStrip, memberOf, SaveButton } from '../widgets/group_fields';
import css from './groups_view.module.css';

/** Chooses the members of a new group among the resident's friends. */
export const PetManagerGroupCreateView = observer(function PetManagerGroupCreateView() {
  // `friends` carries the loading state and `shown` is what gets drawn. The two are compared when
  // nothing is shown: with no friends at all the empty state also offers FindFriends, but with 12
  // friends and 0 shown it has only the text. The actions are taken off the controller and called
  // on their own, so they must not depend on being called as its methods.
  const { friends, keyword, shown, chosen, isAllChosen, toggle, toggleAll, goOn } =
    useController(GroupCreateController);
  // The confirm button stays enabled at a count of 0, so `goOn` is also called with an empty
  // choice.
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="创建群组" />
      <div className={css.search}>
        <SearchLine
          controller={keyword}
          hintText="请搜索关键字"
          onSearch={() => {}}
          look="gray"
          leading={chosen.size > 0 ? <img className={css.some} src={small} alt="" /> : undefined}
        />
      </div>
      <ScrollView className={`grow ${css.friends}`} onRefresh={friends.refresh}>
        <LoadedView
          of={friends}
          errorTexts={{ title: '好友列表加载失败' }}
          loading={<LoadingState shape="people" />}
        >
          {({ length }) =>
            shown.length > 0 ? (
              <Masonry
                items={shown}
                itemBuilder={(friend) => (
                  <button
                    type="button"
                    className="row press"
                    aria-pressed={chosen.has(friend.id)}
                    onClick={() => toggle(friend)}
                  >
                    <RadioIcon selected={chosen.has(friend.id)} showUnchecked />
                    <FallbackPicture className="face" src={friend.avatar} fallback={small} />
                    <b className="grow cut">{friendName(friend)}</b>
                  </button>
                )}
              />
            ) : (
              <EmptyState text="暂无好友">{length === 0 && <FindFriends />}</EmptyState>
            )
          }
        </LoadedView>
      </ScrollView>
      <footer className={css.bar}>
        <button type="button" className="reach" aria-pressed={isAllChosen} onClick={toggleAll}>
          <RadioIcon selected={isAllChosen} showUnchecked />
          全选
        </button>
        <span className="num grow">选择{chosen.size}</span>
        <button type="button" className="btn mid line" onClick={goOn}>
          确定
        </button>
      </footer>
    </div>
  );
});

/** Names the new group. */
export const PetManagerGroupCreateInfoView = observer(function PetManagerGroupCreateInfoView() {
  // While `save` runs, the scroll area is inert, so the fields can't be changed under a request in
  // progress. The app bar lies outside that area and stays usable, which is why SaveButton gets
  // `save` itself. The members are copied before their name is replaced by `friendName`, leaving
  // the controller's friends untouched.
  const { form, members, save } = useController(GroupCreateInfoController);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="聊天信息" actions={<SaveButton save={save} busyText="创建中..." />} />
      <ScrollView className={`grow ${css.form}`} inert={save.isRunning}>
        <MemberStrip members={members.map((friend) => ({ ...friend, name: friendName(friend) }))} />
        <GroupFields form={form} canEdit onMute={form.mute} />
      </ScrollView>
    </div>
  );
});

export const PetManagerGroupSettingsView = observer(function PetManagerGroupSettingsView() {
  // `isOwner` decides three things: whether there is a save button, whether the fields can be
  // edited, and what the last button says. Muting is passed on for everyone, owner or not. `leave`
  // is the tap handler, but the button watches `exitGroup`, so it is disabled only once that
  // operation runs. The running label is tested first, so an owner sees it instead of the dissolve
  // label.
  const { form, members, isOwner, save, mute, leave, exitGroup } = useController(GroupSettingsController);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="聊天信息" actions={isOwner && <SaveButton save={save} busyText="保存中..." />} />
      <ScrollView className={`grow ${css.form}`} inert={save.isRunning}>
        <LoadedView of={members} errorTexts={{ title: '群聊信息加载失败' }}>
          {(people) => (
            <>
              <MemberStrip members={people.map(memberOf)} />
              <GroupFields form={form} canEdit={isOwner} onMute={mute} />
              <button type="button" className={css.leave} disabled={exitGroup.isRunning} onClick={leave}>
                {exitGroup.isRunning ? '处理中...' : isOwner ? '解散群组' : '退出群聊'}
              </button>
            </>
          )}
        </LoadedView>
      </ScrollView>
    </div>
  );
});
