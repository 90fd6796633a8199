import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { Icon } from '@/app/core/widgets/icon';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { NetImage } from '@/app/core/widgets/net_image';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import { type ActivityModel, activityStates } from '@/app/data/models/activity_model';
import place from '@/assets/images/groupbuy_leader_location.svg?raw';
import { SquareCommunityHomeController } from '../controllers/square_community_home_controller';
import css from './community.module.css';

export const CommunityActList = () => {
  const { activityList } = useController(SquareCommunityHomeController);
  return (
    <ScrollView className={css.content} onRefresh={activityList.refresh}>
      <InfiniteList
        list={activityList}
        columns={1}
        gap={13}
        errorTexts={{ retryText: '重新加载' }}
        empty={<EmptyState text="暂无活动" />}
        itemBuilder={(activity) => (
          <ActivityCard activity={activity} onTap={() => nav.push('/square/community/act', activity.id)} />
        )}
      />
    </ScrollView>
  );
};

interface Props {
  activity: ActivityModel;
  onTap: () => void;
}

const ActivityCard = ({ activity, onTap }: Props) => {
  const { id, displayName, activityContent, createBy, creatorName, createTime, pathListList, activityState } =
    activity;
  return (
    <article className={css.notice}>
      <button type="button" className={`press ${css.activity}`} onClick={onTap}>
        <div className="grow">
          <h2 className="cut">{displayName}</h2>
          <p className={css.text}>{activityContent}</p>
          <small className="num">
            {createBy || creatorName}
            <time>{createTime.slice(0, 16)}</time>
          </small>
        </div>
        {pathListList.slice(0, 2).map((url) => (
          <NetImage key={url} url={url} width={88} height={88} />
        ))}
      </button>
      {activityState === activityStates.running && id > 0 && (
        <button
          type="button"
          className={`btn low ${css.sign}`}
          onClick={() =>
            nav.push('/square/community/communityActivityClickSignInButton', { activityId: String(id) })
          }
        >
          <Icon svg={place} size={16} color="currentColor" />
          签到
        </button>
      )}
    </article>
  );
};
