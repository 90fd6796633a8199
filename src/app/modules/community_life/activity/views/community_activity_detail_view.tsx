import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useController } from '@/app/core/navigation/use_controller';
import { dial, openOnMap } from '@/app/core/utils/outside_apps';
import { Block } from '@/app/core/widgets/block';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { Carousel } from '@/app/core/widgets/carousel';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { AskButton } from '@/app/core/widgets/goods/ask_button';
import { Icon } from '@/app/core/widgets/icon';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { NetImage } from '@/app/core/widgets/net_image';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { LoadingState } from '@/app/core/widgets/states';
import { FootBar } from '@/app/core/widgets/sum_bar';
import { toast } from '@/app/core/widgets/toast';
import { activityStates } from '@/app/data/models/activity_model';
import type { CharityActivityModel } from '@/app/data/models/community_activity';
import star from '@/assets/images/collect_icon_d.svg?raw';
import starOn from '@/assets/images/collect_icon_s.svg?raw';
import talk from '@/assets/images/groupbuy_tab_message.svg?raw';
import near from '@/assets/images/help_near.svg?raw';
import time from '@/assets/images/icon_gray_clock.svg?raw';
import flag from '@/assets/images/icon_gray_flag.svg?raw';
import pin from '@/assets/images/icon_gray_location.svg?raw';
import person from '@/assets/images/icon_gray_person.svg?raw';
import phone from '@/assets/images/phone_line.svg?raw';
import { ShareButton } from '../../share_button';
import { CommunityActivityDetailController } from '../controllers/community_activity_detail_controller';
import css from './community_activity_detail_view.module.css';

const errorTexts = { title: '活动详情加载失败', retryText: '点击重试' };

const look = ({ isExpected, about }: CharityActivityModel) => {
  if (isExpected) return undefined;
  return about.activityState === activityStates.recruiting ? 'buy' : 'quiet';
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
          <PrimaryBtn size="big" look={look(value)} text={value.stateText} onTap={signUpOfflineActivity} />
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

const Particulars = ({ activity }: { activity: CharityActivityModel }) => {
  const { about, pictures, contactName, latitude, longitude } = activity;
  const { displayName, signUpText, signedUpNum, recruitingNum, orgName, contact } = about;
  const address = about.address || '暂无活动地址';
  const showPlace = () =>
    latitude && longitude
      ? openOnMap({ latitude, longitude, name: address }, '暂时无法打开地图')
      : toast('暂无导航位置');
  return (
    <>
      <Pictures urls={pictures} kind={about.typeName || '公益活动'} />
      <Block>
        <h2 className={css.title}>{displayName || '公益活动'}</h2>
        <p className={`num ${css.joined}`}>
          招募:{signUpText || '--'}
          <span>
            已报名<b>{`${signedUpNum}/${recruitingNum}`}</b>
          </span>
        </p>
      </Block>
      <Block className={`num ${css.rows}`}>
        <p>
          <Icon svg={flag} size={20} color="var(--teal)" />
          {orgName || '澄屿坊公益中心'}
        </p>
        <p>
          <Icon svg={person} size={20} color="#42a5f5" />
          <span className="grow">{contactName || '活动联系人'}</span>
          {contact && (
            <button
              type="button"
              className="reach"
              aria-label="拨打电话"
              onClick={() => dial(contact, '暂时无法拨打电话')}
            >
              <Icon svg={phone} size={20} color="var(--teal)" />
            </button>
          )}
        </p>
        <p>
          <Icon svg={time} size={20} color="#ffa726" />
          {activity.timeText || '--'}
        </p>
        <p>
          <Icon svg={pin} size={20} color="#f45d5d" />
          <span className="grow">{address}</span>
          <button type="button" className="reach" aria-label="导航" onClick={showPlace}>
            <Icon svg={near} size={20} color="var(--teal)" />
          </button>
        </p>
      </Block>
      <Block title="活动详情" className={css.last}>
        <p className={css.text}>{about.activityContent || '暂无活动详情'}</p>
      </Block>
    </>
  );
};
