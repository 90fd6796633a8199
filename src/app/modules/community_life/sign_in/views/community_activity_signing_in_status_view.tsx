import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { useEntry } from '@/app/core/navigation/use_controller';
import { clockText } from '@/app/core/utils/countdown';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { usePartsAutoRetry } from '@/app/core/widgets/use_auto_retry';
import camera from '@/assets/images/community_activity_signingIn_status_camera_icon.svg?raw';
import leave from '@/assets/images/community_activity_signingIn_status_sign_icon.svg?raw';
import { clock } from '@/platform/clock';
import { CommunityActivitySigningInController } from '../controllers/community_activity_signing_in_controller';
import { NoActivity } from '../widgets/no_activity';
import css from './community_activity_click_signin_button_view.module.css';

/** The time since the sign-in, with the sign-out button. */
export const CommunityActivitySigningInStatusView = observer(function CommunityActivitySigningInStatusView() {
  const entry = useEntry();
  const [{ id, activity, signedInAt, signOut }] = useState(
    () => new CommunityActivitySigningInController(entry),
  );
  useEffect(() => void activity.open(), [activity]);
  usePartsAutoRetry([activity]);
  if (id <= 0) return <NoActivity />;
  const { about, signOutBefore: before } = activity.value ?? {};
  return (
    <div className="screen">
      <CommonAppBar title={about?.activityName.trim() || '活动签到'} />
      <div className={css.stay}>
        <div className={`num ${css.ring}`}>
          签到成功
          <Elapsed since={signedInAt} />
        </div>
      </div>
      <section className={`num ${css.sheet}`}>
        签退截止时间
        <b>{before || '--'}</b>
        <p>
          {before
            ? `请在${before}之前完成退签，从而有效记录活动时长`
            : '请在活动规定时间内完成退签，从而有效记录活动时长'}
        </p>
        <div className={css.buttons}>
          <PrimaryBtn
            size="big"
            look="line"
            icon={camera}
            text="活动展示"
            onTap={() => nav.push('/community/activity/detail', { id })}
          />
          <PrimaryBtn size="big" icon={leave} text="去签退" onTap={signOut} />
        </div>
      </section>
    </div>
  );
});

function Elapsed({ since }: { since?: Date }) {
  const [start] = useState(() => since?.getTime() ?? clock.now());
  const [now, setNow] = useState(clock.now);
  useEffect(() => {
    const tick = () => {
      setNow(clock.now());
      cancel = clock.after(1000, tick);
    };
    let cancel = clock.after(1000, tick);
    return () => cancel();
  }, []);
  return <b>{clockText(Math.max(0, Math.floor((now - start) / 1000)))}</b>;
}
