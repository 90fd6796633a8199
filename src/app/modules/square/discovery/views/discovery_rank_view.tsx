import { observer } from 'mobx-react-lite';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { BackBarWidget } from '@/app/core/widgets/back_bar';
import { HeaderBg } from '@/app/core/widgets/header_bg';
import { Icon } from '@/app/core/widgets/icon';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import like from '@/assets/images/collect_blue.svg?raw';
import liked from '@/assets/images/collect_blue_fill.svg?raw';
import crystal from '@/assets/images/crystal.webp';
import { DiscoveryRankController } from '../controllers/discovery_rank_controller';
import { DiscoveryRankingBar, RankAvatar } from '../widgets/discovery_ranking_bar';
import css from './discovery_rank_view.module.css';

const bars = [
  { height: 185, color: '#FFF6B7' },
  { height: 200, color: '#58EDF4' },
  { height: 170, color: '#FFBAF4' },
];

/** The whole honour roll: three on the podium, the others below. */
export const DiscoveryRankView = observer(function DiscoveryRankView() {
  const { members, podium, others, onLike } = useController(DiscoveryRankController);
  return (
    <div className={`screen ${css.page}`}>
      <HeaderBg />
      <BackBarWidget title="九品荣誉榜" />
      <ScrollView className={`grow ${css.scroller}`} onRefresh={members.refresh}>
        <LoadedView of={members}>
          {(all) =>
            all.length === 0 ? (
              <EmptyState text="榜单还在统计，过两天再来看看" />
            ) : (
              <>
                <div className={css.podium}>
                  {podium.map(({ place, member }, i) => (
                    <DiscoveryRankingBar
                      key={String(member.id)}
                      member={member}
                      place={place}
                      {...(bars[i] as (typeof bars)[number])}
                      onLike={() => onLike(member)}
                    />
                  ))}
                </div>
                {others.map(({ place, member }) => (
                  <div key={String(member.id)} className={`card num ${css.row}`}>
                    <i>{place}</i>
                    <button
                      type="button"
                      className={css.who}
                      onClick={() => nav.push('/user/follow', member.memberId)}
                    >
                      <span className={css.face}>
                        <RankAvatar url={member.memberAvatar} />
                      </span>
                      <b className="cut">{member.displayName}</b>
                    </button>
                    <img src={crystal} alt="" />
                    {member.honorValue}
                    <button
                      type="button"
                      className="reach"
                      aria-label="喜欢"
                      aria-pressed={member.liked}
                      onClick={() => onLike(member)}
                    >
                      <Icon svg={member.liked ? liked : like} size={18} />
                    </button>
                  </div>
                ))}
              </>
            )
          }
        </LoadedView>
      </ScrollView>
    </div>
  );
});
