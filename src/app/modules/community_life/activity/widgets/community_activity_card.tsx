import { Icon } from '@/app/core/widgets/icon';
import { NetImage } from '@/app/core/widgets/net_image';
import type { CommunityActivityModel } from '@/app/data/models/community_activity';
import clock from '@/assets/images/icon_gray_clock.svg?raw';
import pin from '@/assets/images/icon_gray_location.svg?raw';
import css from './community_activity_card.module.css';

interface Props {
  activity: CommunityActivityModel;
  onTap: () => void;
}

export const CommunityActivityCard = ({ activity, onTap }: Props) => {
  const { title, coverImage, orgName, statusText, location, peopleText, dayText } = activity;
  return (
    <button type="button" className={`press tile ${css.card}`} onClick={onTap}>
      <NetImage url={coverImage} width={104} height={86} />
      <span className={css.about}>
        <span className={css.title}>
          <b className="cut-2">{title}</b>
          {statusText && <small>{statusText}</small>}
        </span>
        <small className="cut">{orgName || '未知组织'}</small>
        {location && (
          <small className={css.fact}>
            <Icon svg={pin} size={13} />
            <span className="cut">{location}</span>
          </small>
        )}
        <small className={`num ${css.fact}`}>
          {dayText && <Icon svg={clock} size={13} />}
          {dayText}
          <span className={css.people}>{peopleText}</span>
        </small>
      </span>
    </button>
  );
};
