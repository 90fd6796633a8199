import { observer } from 'mobx-react-lite';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { BackButton } from '@/app/core/widgets/back_button';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { FallbackPicture } from '@/app/core/widgets/fallback_picture';
import { Icon } from '@/app/core/widgets/icon';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { ErrorState, LoadingState } from '@/app/core/widgets/states';
import { profileFallbacks } from '@/app/data/models/community_stats_model';
import camera from '@/assets/images/add_picture.svg?raw';
import arrow from '@/assets/images/arrow_right.svg?raw';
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
        {profile.hasFailed ? (
          <ErrorState reason={profile.failure || undefined} onRetry={profile.retry} />
        ) : (
          <LoadingState shape="form" />
        )}
      </div>
    );
  }
  return (
    <div className={css.page}>
      <div className={css.back}>
        <BackButton color="currentColor" />
        <h1 className="visually-hidden">编辑资料</h1>
      </div>
      <ScrollView className={css.scroll}>
        <div className={css.cover}>
          <FallbackPicture src={card.backgrounds} fallback={defaultCover} />
          <button type="button" className="reach" onClick={profile.pickCover}>
            <Icon svg={camera} size={16} color="currentColor" />
            更换封面
          </button>
        </div>
        <div className={css.card}>
          <button type="button" className={`press ${css.avatar}`} onClick={profile.pickAvatar}>
            <FallbackPicture src={card.avatar} />
            <span>
              <Icon svg={camera} size={15} color="#333" />
              更换头像
            </span>
          </button>
          <ProfileRow
            label="名字"
            value={card.nickName}
            onTap={() => nav.push('/settings/edit-profile/name')}
          />
          <ProfileRow label="简介" value={card.remark} onTap={() => nav.push('/settings/edit-profile/bio')} />
          <ProfileRow label="性别" value={profile.genderText} onTap={() => changeGender(profile)} />
          <ProfileRow
            label="生日"
            value={birthdayText(card.birthday)}
            onTap={() => changeBirthday(profile)}
          />
          <p className="num">ID: {card.userId > 0 ? String(card.userId) : profileFallbacks.id}</p>
        </div>
      </ScrollView>
    </div>
  );
});

interface RowProps {
  label: string;
  value: string;
  onTap: () => void;
}

const ProfileRow = ({ label, value, onTap }: RowProps) => (
  <button type="button" className={`press ${css.row}`} aria-label={`${label} ${value}`} onClick={onTap}>
    <span>{label}</span>
    {value ? <b className="cut-2">{value}</b> : <em>未填写</em>}
    <Icon svg={arrow} size={16} />
  </button>
);
