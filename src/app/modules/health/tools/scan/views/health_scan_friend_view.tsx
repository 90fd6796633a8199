import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { FallbackPicture } from '@/app/core/widgets/fallback_picture';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import nobody from '@/assets/images/scan_friend_assets/profile_art.webp';
import { HealthScanFriendController } from '../controllers/health_scan_friend_controller';
import css from './health_scan_friend_view.module.css';

export const HealthScanFriendView = observer(function HealthScanFriendView() {
  const card = useController(HealthScanFriendController);
  const { person, displayName, displaySexAge, displayArea, isOwn, addFriend, showAddFriendDialog } = card;
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title={isOwn ? '我的名片' : '添加好友'} />
      <ScrollView className="grow">
        <LoadedView of={person}>
          {({ avatar, remarks }) => (
            <section className={css.person}>
              <FallbackPicture src={avatar} fallback={nobody} />
              <h2 className="cut">{displayName}</h2>
              {displaySexAge && <p>{displaySexAge}</p>}
              {displayArea && <p className="cut">{displayArea}</p>}
              <blockquote className="cut-2">{remarks || '这个人很神秘，还没有填写简介'}</blockquote>
            </section>
          )}
        </LoadedView>
      </ScrollView>
      {person.value && !isOwn && (
        <BottomBtn
          text={addFriend.isRunning ? '添加中...' : '添加好友'}
          loading={addFriend.isRunning}
          onTap={showAddFriendDialog}
        />
      )}
    </div>
  );
});
