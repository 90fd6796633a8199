import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { Block } from '@/app/core/widgets/block';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { NetImage } from '@/app/core/widgets/net_image';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { LoadingState } from '@/app/core/widgets/states';
import star from '@/assets/images/collect_icon_d.svg?raw';
import starOn from '@/assets/images/collect_icon_s.svg?raw';
import { CommunityActivityCard } from '../../activity/widgets/community_activity_card';
import { openActivityDetail } from '../../charity/controllers/charity_home_controller';
import { errorTexts } from '../../error_texts';
import { ShareButton } from '../../share_button';
import { CharityOrgDetailController } from '../controllers/charity_org_detail_controller';
import { Figures } from '../widgets/community_org_card';
import css from './charity_org_detail_view.module.css';

/** Activities in view at first. */
const preview = 3;

export const CharityOrgDetailView = observer(function CharityOrgDetailView() {
  const { org, following, showsAll, openMoreActivities } = useController(CharityOrgDetailController);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="组织详情" actions={<ShareButton />} />
      <ScrollView className="grow" onRefresh={org.refresh}>
        <LoadedView of={org} errorTexts={errorTexts} loading={<LoadingState shape="cards" />}>
          {(value) => (
            <>
              <Block className={css.who}>
                <NetImage url={value.logo} width={76} height={76} />
                <h2>{value.name || '公益组织'}</h2>
                <i className="tag" data-public={value.isPublicOrg || undefined}>
                  {value.isPublicOrg ? value.tagText : '非公益组织'}
                </i>
                <p>{value.locationText || '暂无地区信息'}</p>
                <PrimaryBtn
                  size="middle"
                  icon={following.isFollowed ? starOn : star}
                  text={following.isFollowed ? '已关注' : '关注'}
                  look={following.isFollowed ? 'quiet' : ''}
                  onTap={following.toggleFollow}
                />
              </Block>
              <Block>
                <Figures organisation={value} isPublic={value.isPublicOrg} />
              </Block>
              <Block title="组织介绍">
                <p className={css.text}>{value.orgIntroduce || '暂无组织介绍'}</p>
              </Block>
              <Block
                title="组织活动"
                className={css.activities}
                action={
                  !showsAll &&
                  value.activityList.length > preview && (
                    <button type="button" className="reach teal" onClick={openMoreActivities}>
                      查看更多
                    </button>
                  )
                }
              >
                {value.activityList.length === 0 && <p className={css.none}>暂无组织活动</p>}
                {value.activityList.slice(0, showsAll ? undefined : preview).map((activity) => (
                  <CommunityActivityCard
                    key={String(activity.id)}
                    activity={activity}
                    onTap={() => openActivityDetail(activity.id)}
                  />
                ))}
              </Block>
            </>
          )}
        </LoadedView>
      </ScrollView>
    </div>
  );
});
