import { FallbackPicture } from '@/app/core/widgets/fallback_picture';
import { Icon } from '@/app/core/widgets/icon';
import { readAs } from '@/app/core/widgets/read_aloud';
import type { RankItemModel } from '@/app/data/models/rank_item_model';
import like from '@/assets/images/collect_blue.svg?raw';
import liked from '@/assets/images/collect_blue_fill.svg?raw';
import css from './discovery.module.css';

interface Props {
  member: RankItemModel;
  place: number;
  /** In design units. */
  height: number;
  color: string;
  /** Without it, the bar has no like button. */
  onLike?: () => void;
}

/** One of the three places on the podium. */
export const DiscoveryRankingBar = ({ member, place, height, color, onLike }: Props) => (
  <div className={css.stand} style={{ height: `calc(${height} * var(--w))` }}>
    <svg viewBox={`0 0 100 ${height}`} preserveAspectRatio="none" aria-hidden="true">
      <defs>
        <linearGradient id={`bar${color}`} x2="0" y2="1">
          <stop stopColor={color} />
          <stop offset="1" stopColor="#F3F7F8" />
        </linearGradient>
      </defs>
      <path d={`M0 50Q30 20 90 15Q100 15 100 25V${height}H0Z`} fill={`url(#bar${color})`} />
    </svg>
    <span className={css.portrait}>
      <RankAvatar url={member.memberAvatar} />
    </span>
    <p {...readAs(`第${place}名 ${member.displayName}`)} className="cut">
      {member.displayName}
    </p>
    <b className="num">{member.honorValue}</b>
    {onLike && (
      <button type="button" className="reach" aria-label="喜欢" aria-pressed={member.liked} onClick={onLike}>
        <Icon svg={member.liked ? liked : like} size={15} />
      </button>
    )}
  </div>
);

export const RankAvatar = ({ url }: { url: string }) => <FallbackPicture className={css.member} src={url} />;
