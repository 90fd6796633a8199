import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { useEntry } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Icon } from '@/app/core/widgets/icon';
import { MapCircle, MapDot, MapMarker, MapPin, StaticMap } from '@/app/core/widgets/map/static_map';
import pin from '@/assets/images/icon_orange_location.svg?raw';
import retry from '@/assets/images/retry.svg?raw';
import {
  CommunityActivitySigningInController,
  signInRadius,
} from '../controllers/community_activity_signing_in_controller';
import { NoActivity } from '../widgets/no_activity';
import css from './community_activity_click_signin_button_view.module.css';

/** The distance to the activity's place on a map, with the sign-in button. */
export const CommunityActivityClickSigninButtonView = observer(
  function CommunityActivityClickSigninButtonView() {
    const entry = useEntry();
    const [site] = useState(() => new CommunityActivitySigningInController(entry));
    const { activity, target, here, isLocating, locationError, address } = site;
    useEffect(() => {
      site.activity.open();
      site.loadCurrentLocation();
    }, [site]);
    if (site.id <= 0) return <NoActivity />;
    return (
      <div className="screen">
        <CommonAppBar title="定位签到" />
        <div className={css.map}>
          <StaticMap center={target ?? here ?? { latitude: 0, longitude: 0 }} zoom={15}>
            {target && (
              <>
                <MapCircle at={target} radius={signInRadius} />
                <MapMarker at={target}>
                  <MapPin />
                </MapMarker>
              </>
            )}
            {here && (
              <MapMarker at={here}>
                <MapDot />
              </MapMarker>
            )}
          </StaticMap>
          <section className={`num ${css.card}`}>
            <Icon svg={pin} size={22} />
            <div className="grow">
              <b className="cut">
                签到地点：{activity.value ? activity.value.signInPlace || '未配置签到地点' : '--'}
              </b>
              <p className="cut-2">
                {isLocating ? '正在获取当前定位...' : locationError || address || '请稍候...'}
              </p>
              <strong data-near={site.isInRange || undefined}>{site.rangeHintText}</strong>
            </div>
            <button type="button" className="reach" aria-label="重新定位" onClick={site.loadCurrentLocation}>
              <Icon svg={retry} size={20} color="var(--teal)" />
            </button>
          </section>
          <button type="button" className={`press ${css.start}`} onClick={site.onTapStartSignIn}>
            {site.onTapStartSignIn.isRunning && <i className="spin" />}
            开始签到
          </button>
        </div>
      </div>
    );
  },
);
