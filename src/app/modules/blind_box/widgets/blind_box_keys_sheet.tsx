import { observer } from 'mobx-react-lite';
import { type Close, nav } from '@/app/core/navigation/navigator';
import { clockText } from '@/app/core/utils/countdown';
import { giftCrystals } from '@/app/core/utils/point_names';
import { FallbackPicture } from '@/app/core/widgets/fallback_picture';
import { Icon } from '@/app/core/widgets/icon';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import type { BlindBoxInvitation } from '@/app/data/models/blind_box_models';
import clockIcon from '@/assets/images/blind_box/clock.svg?raw';
import closeIcon from '@/assets/images/blind_box/close.webp';
import left from '@/assets/images/blind_box/decor_left.webp';
import right from '@/assets/images/blind_box/decor_right.webp';
import crystal from '@/assets/images/blind_box/invite_crystal.webp';
import keyIcon from '@/assets/images/blind_box/invite_key.webp';
import type { BlindBoxController } from '../controllers/blind_box_controller';
import css from './blind_box_keys_sheet.module.css';
import { fitting } from './fitting';

/** Shows the resident's keys (荣钥), the past issues of the prize draw, and the neighbours whom they invited. */
export const showBlindBoxKeys = (box: BlindBoxController) =>
  nav.sheet((close) => <BlindBoxKeysSheet box={box} close={close} />, { className: css.frame });

const BlindBoxKeysSheet = observer(function BlindBoxKeysSheet(props: {
  box: BlindBoxController;
  close: Close;
}) {
  const { box, close } = props;
  const keys = box.keys.value;
  const issues = box.keyIssues.value ?? [];
  const summary = [
    ['我的邀请', keys?.invitedCount],
    [`${giftCrystals}收益`, keys?.earnedUnits],
    ['已获荣钥', keys?.earnedKeyCount],
  ];
  const error =
    (box.keyIssues.error && '荣钥期号加载失败，请重试') || (box.keys.error && '荣钥信息加载失败，请重试');
  return (
    <div className={css.sheet}>
      <button type="button" className="reach" aria-label="关闭我的荣钥" onClick={() => close()}>
        <img src={closeIcon} alt="" />
      </button>
      <h2>我的荣钥</h2>
      {(box.keys.isLoading || box.keyIssues.isLoading) && (
        <i className={css.loading} role="progressbar" aria-label="加载中" />
      )}
      <ScrollView className={`grow ${css.list}`} onRefresh={box.refreshKeys}>
        {error && (
          <p className={css.none} role="alert">
            {error}
            <button type="button" className="reach" onClick={box.refreshKeys}>
              重新加载
            </button>
          </p>
        )}
        <section className={`num ${css.issue}`}>
          <div className="grow">
            <b>第{keys?.currentPoolNo || '--'}期</b>
            <span>
              我的荣钥 <em>{keys?.myKeyCount ?? '--'}</em>
            </span>
            <small>
              {keys?.countdownSeconds === undefined
                ? '荣钥获取截止时间待公布'
                : `${clockText(box.keysCountdown.left)} 后荣钥获取截止`}
            </small>
          </div>
          <Icon svg={clockIcon} size={18} />
          待开奖
        </section>
        {issues.length > 0 && (
          <ol className={`num ${css.tickets}`}>
            {issues.map((issue, i) => (
              <li key={issue}>
                <small>{String(i + 1).padStart(3, '0')}</small>
                <b style={{ fontSize: fitting(issue, 12, 68) }}>{issue}</b>
              </li>
            ))}
          </ol>
        )}
        {issues.length === 0 && !box.keyIssues.isLoading && !error && (
          <p className={css.none}>暂无荣钥记录</p>
        )}
        <section className={css.invitations}>
          <h3>
            <img src={left} alt="" />
            邀请记录
            <img src={right} alt="" />
          </h3>
          <p className="num">
            {summary.map(([label, value]) => (
              <span key={label}>
                {label} <em>{value ?? '--'}</em>
              </span>
            ))}
          </p>
          <InfiniteList
            list={box.invitations}
            columns={1}
            gap={0}
            endText="没有更多数据了"
            errorTexts={{ retryText: '重新加载' }}
            empty={<p className={css.none}>暂无邀请记录</p>}
            itemBuilder={(invitation) => <Invitation invitation={invitation} />}
          />
        </section>
      </ScrollView>
    </div>
  );
});

const Invitation = ({ invitation }: { invitation: BlindBoxInvitation }) => {
  const { avatar, name, isRealName, issue, status, num, ryNum } = invitation;
  return (
    <div className={`num ${css.invitation}`}>
      <FallbackPicture className={css.face} src={avatar} />
      <div className="grow">
        <p>
          <b className="cut">{name}</b>
          {isRealName && <i>{isRealName}</i>}
        </p>
        <small className="cut">
          {issue} {status}
        </small>
      </div>
      <img src={crystal} alt={giftCrystals} />
      <em>{num}</em>
      <img src={keyIcon} alt="荣钥" />
      <em>{ryNum}</em>
    </div>
  );
};
