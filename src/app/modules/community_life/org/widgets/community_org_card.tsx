import { nav } from '@/app/core/navigation/navigator';
import { NetImage } from '@/app/core/widgets/net_image';
import type { CommunityOrgModel } from '@/app/data/models/community_activity';
import css from './community_org_card.module.css';

export const CommunityOrgCard = ({ organisation }: { organisation: CommunityOrgModel }) => {
  const { id, logo, name, tagText, locationOrSummary } = organisation;
  return (
    <button
      type="button"
      className="press tile"
      onClick={() => id > 0 && nav.push('/charity/org/detail', { id })}
    >
      <span className={css.who}>
        <NetImage url={logo} width={48} height={48} />
        <span className="grow">
          <span className={css.name}>
            <i className="tag">{tagText}</i>
            <b className="cut">{name}</b>
          </span>
          <small className="cut">{locationOrSummary}</small>
        </span>
      </span>
      <Figures organisation={organisation} isPublic />
    </button>
  );
};

interface FiguresProps {
  organisation: CommunityOrgModel;
  /** Only charities have volunteer hours and influence. */
  isPublic: boolean;
}

export const Figures = ({ organisation, isPublic }: FiguresProps) => {
  const { activityNum, volunteerHours, allPeople, influence } = organisation;
  const figures = [
    ['活动', activityNum],
    ...(isPublic ? [['志愿时长', volunteerHours]] : []),
    ['成员', allPeople],
    ...(isPublic ? [['影响力', influence]] : []),
  ];
  return (
    <span className={`num ${css.figures}`}>
      {figures.map(([label, value]) => (
        <span key={label}>
          <b>{value || 0}</b>
          {label}
        </span>
      ))}
    </span>
  );
};
