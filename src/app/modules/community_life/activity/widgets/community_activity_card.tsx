import { Icon } from '@/app/core/widgets/icon';
import { NetImage } from '@/app/core/widgets/net_image';
import type { ActivityCardModel } from '@/app/data/models/community_activity';
import building from '@/assets/images/icon_gray_building.svg?raw';
import group from '@/assets/images/icon_gray_group.svg?raw';
import pin from '@/assets/images/icon_gray_location.svg?raw';
import css from './community_activity_card.module.css';

interface Props {
  activity: ActivityCardModel;
  onTap: () => void;
}

export const CommunityActivityCard = ({ activity, onTap }: Props) => {
  const { title, coverImage, orgName, statusText, location, peopleText, dayText } = activity;
  return (
    <button type="button" className={`press tile ${css.card}`} onClick={onTap}>
      <NetImage url={coverImage} width={104} height={78} />
      <span className={css.about}>
        <span className={css.title}>
          <b className="cut-2">{title}</b>
          {statusText && <small>{statusText}</small>}
        </span>
        <small className={`num ${css.facts}`}>
          <Icon svg={building} size={13} />
          <span className="cut grow">{orgName || '未知组织'}</span>
          {dayText}
        </small>
        <small className={`num ${css.facts}`}>
          {location && <Icon svg={pin} size={13} />}
          <span className="cut grow">{location}</span>
          {peopleText && <Icon svg={group} size={13} />}
          {peopleText}
        </small>
      </span>
    </button>
  );
};
