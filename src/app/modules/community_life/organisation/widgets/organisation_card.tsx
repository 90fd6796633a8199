import { nav } from '@/app/core/navigation/navigator';
import { NetImage } from '@/app/core/widgets/net_image';
import type { Organisation } from '@/app/data/models/charity';
import css from './organisation_card.module.css';

export const OrganisationCard = ({ organisation }: { organisation: Organisation }) => {
  const { id, logo, name, tag, region, text } = organisation;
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
            <i className="tag">{tag}</i>
            <b className="cut">{name}</b>
          </span>
          <small className="cut">{region || text}</small>
        </span>
      </span>
      <Figures organisation={organisation} />
    </button>
  );
};

export const Figures = ({ organisation }: { organisation: Organisation }) => {
  const { activityCount, hours, members, influence, isCharity } = organisation;
  const figures = [
    ['活动', activityCount],
    ...(isCharity ? [['志愿时长', hours]] : []),
    ['成员', members],
    ...(isCharity ? [['影响力', influence]] : []),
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
