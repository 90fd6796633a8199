import { observer } from 'mobx-react-lite';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { BackButton } from '@/app/core/widgets/back_button';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { FormRow } from '@/app/core/widgets/element/form_row';
import { FallbackPicture } from '@/app/core/widgets/fallback_picture';
import { Icon } from '@/app/core/widgets/icon';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { ErrorState, LoadingState } from '@/app/core/widgets/states';
import camera from '@/assets/images/addimg.svg?raw';
import defaultAvatar from '@/assets/images/mine_profile_avatar.webp';
import defaultCover from '@/assets/images/mine_profile_bg.webp';
import { birthdayText } from '../birthday';
import { SettingsProfileController } from '../controllers/settings_profile_controller';
import { changeBirthday, changeGender } from '../widgets/profile_sheets';
import css from './settings_profile_view.module.css';

export const SettingsProfileView = observer(function SettingsProfileView() {
  const profile = useController(SettingsProfileController);
  const { card } = profile;
  if (!card) {
    return (
      <div className="screen">
        <CommonAppBar title="编辑资料" />
        {profile.hasFailed ? <ErrorState onRetry={profile.retry} /> : <LoadingState shape="form" />}
      </div>
    );
  }
  return (
    <div className={css.page}>
      <ScrollView className={css.scroll}>
        <div className={css.cover}>
          <FallbackPicture src={card.backgrounds} fallback={defaultCover} />
          <button type="button" className="reach" onClick={profile.pickCover}>
            <Icon svg={camera} size={16} color="currentColor" />
            更换封面
          </button>
        </div>
        <div className={css.card}>
          <button type="button" className={css.avatar} onClick={profile.pickAvatar}>
            <FallbackPicture src={card.avatar} fallback={defaultAvatar} />
            <Icon svg={camera} color="#fff" />
            更换头像
          </button>
          <FormRow
            label="名字"
            value={card.nickName}
            hintText="未填写"
            onTap={() => nav.push('/settings/edit-profile/name')}
          />
          <FormRow
            label="简介"
            value={card.remark}
            hintText="未填写"
            onTap={() => nav.push('/settings/edit-profile/bio')}
          />
          <FormRow label="性别" value={profile.genderText} onTap={() => changeGender(profile)} />
          <FormRow label="生日" value={birthdayText(card.birthday)} onTap={() => changeBirthday(profile)} />
          <p className="num">ID: {card.userId > 0 ? String(card.userId) : '*******'}</p>
        </div>
      </ScrollView>
      <div className={css.back}>
        <BackButton color="currentColor" />
      </div>
    </div>
  );
});
