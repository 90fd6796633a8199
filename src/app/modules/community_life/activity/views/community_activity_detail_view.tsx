import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useController } from '@/app/core/navigation/use_controller';
import { dial, openNavigation } from '@/app/core/utils/outside_apps';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { Carousel } from '@/app/core/widgets/carousel';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { AskButton } from '@/app/core/widgets/goods/ask_button';
import { Block } from '@/app/core/widgets/goods/block';
import { FactButton, Facts } from '@/app/core/widgets/goods/facts';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { NetImage } from '@/app/core/widgets/net_image';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { LoadingState } from '@/app/core/widgets/states';
import { FootBar } from '@/app/core/widgets/sum_bar';
import { toast } from '@/app/core/widgets/toast';
import { activityStates } from '@/app/data/models/community_active_model';
import type { GetTheActivityListData } from '@/app/data/models/community_activity';
import star from '@/assets/images/collect_icon_d.svg?raw';
import starOn from '@/assets/images/collect_icon_s.svg?raw';
import talk from '@/assets/images/groupbuy_tab_message.svg?raw';
import { ShareButton } from '../../share_button';
import { CommunityActivityDetailController } from '../controllers/community_activity_detail_controller';
import css from './community_activity_detail_view.module.css';

const errorTexts = { title: '活动详情加载失败', retryText: '点击重试' };

const look = ({ isExpected, about }: GetTheActivityListData) => {
  if (isExpected) return undefined;
  return about.activityState === activityStates.recruiting ? 'buy' : 'gray';
};

export const CommunityActivityDetailView = observer(function CommunityActivityDetailView() {
  const { activity, following, signUpOfflineActivity, contactManager } = useController(
    CommunityActivityDetailController,
  );
  const { value } = activity;
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="活动详情" actions={<ShareButton />} />
      <ScrollView className="grow" onRefresh={activity.refresh}>
        <LoadedView of={activity} errorTexts={errorTexts} loading={<LoadingState shape="detail" />}>
          {(detail) => <Particulars activity={detail} />}
        </LoadedView>
      </ScrollView>
      {value && (
        <FootBar>
          <AskButton icon={talk} text="联系管理" onTap={contactManager} />
          <AskButton
            icon={following.isFollowed ? starOn : star}
            text="关注"
            isOn={following.isFollowed}
            onTap={following.toggleFollow}
          />
          <PrimaryBtn
            size="big"
            primary={look(value)}
            text={value.buttonText}
            onTap={signUpOfflineActivity}
          />
        </FootBar>
      )}
    </div>
  );
});

function Pictures({ urls, kind }: { urls: string[]; kind: string }) {
  const [shown, setShown] = useState(0);
  const pages = urls.length > 0 ? urls : [''];
  return (
    <div className={css.pictures}>
      <Carousel loop dots="none" onChange={setShown}>
        {pages.map((url) => (
          <NetImage key={url} url={url} width="100%" height={300} />
        ))}
      </Carousel>
      <i>{kind}</i>
      <i className="num">
        {shown + 1}/{pages.length}
      </i>
    </div>
  );
}

const Particulars = ({ activity }: { activity: GetTheActivityListData }) => {
  const { about, latitude, longitude } = activity;
  const { pathListList, displayName, signUpText, people, recruitingNum, orgName, creatorName, contact } =
    about;
  const address = about.address || '暂无活动地址';
  return (
    <>
      <Pictures urls={pathListList} kind={about.typeText || '公益活动'} />
      <Block>
        <h2 className={css.title}>{displayName || '公益活动'}</h2>
        <p className={`num ${css.joined}`}>
          招募:{signUpText || '--'}
          <span>
            已报名<b>{`${people}/${recruitingNum}`}</b>
          </span>
        </p>
      </Block>
      <Block>
        <Facts
          lines={[
            ['组织', orgName || '澄屿坊公益中心'],
            [
              '联系人',
              creatorName || '活动联系人',
              contact && <FactButton text="拨打" onTap={() => dial(contact, '暂时无法拨打电话')} />,
            ],
            ['时间', activity.timeText || '--'],
            [
              '地点',
              address,
              <FactButton
                key="way"
                text="导航"
                onTap={() =>
                  latitude && longitude
                    ? openNavigation({ latitude, longitude, name: address }, '暂时无法打开地图')
                    : toast('暂无导航位置')
                }
              />,
            ],
          ]}
        />
      </Block>
      <Block title="活动详情" className={css.last}>
        <p className={css.text}>{about.activityContent || '暂无活动详情'}</p>
      </Block>
    </>
  );
};
