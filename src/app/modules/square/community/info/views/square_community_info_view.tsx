import { useEffect, useState } from 'react';
import { useEntry } from '@/app/core/navigation/use_controller';
import { type Int64, JsonValue } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { FollowBtn } from '@/app/core/widgets/user/follow_btn';
import { getCommunityNoticeDetail } from '@/app/data/providers/community_notice';
import { squareTracker } from '@/app/modules/square/behavior/square_behavior_tracker';
import css from './square_community_info_view.module.css';

/** One notice of the property manager. */
export function SquareCommunityInfoView() {
  const entry = useEntry();
  const [id] = useState(() => JsonValue.intValue(entry.args) as Int64);
  const [notice] = useState(() => new Loaded(() => getCommunityNoticeDetail(id)));
  useEffect(() => {
    if (!id) entry.close();
  }, [entry, id]);
  if (!id) return null;
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="" />
      <ScrollView className="grow" onRefresh={notice.refresh}>
        <LoadedView of={notice} errorTexts={{ title: '详情加载失败', retryText: '重新加载' }}>
          {({ name, detail, createBy, createTime, publisherUser }) => (
            <article className={css.notice}>
              <h1>{name}</h1>
              <div>
                <span>{createBy}</span>
                <time className="num">{createTime.slice(0, 16)}</time>
                <FollowBtn
                  publisherUser={publisherUser}
                  onFollowed={() => squareTracker.trackAction('follow', '关注用户', { id })}
                />
              </div>
              <p>{detail}</p>
            </article>
          )}
        </LoadedView>
      </ScrollView>
    </div>
  );
}
