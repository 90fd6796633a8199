import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { giftCrystals } from '@/app/core/utils/point_names';
import { Icon } from '@/app/core/widgets/icon';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { type BlindBoxPool, noticeOf, poolYuan } from '@/app/data/models/blind_box_models';
import arrow from '@/assets/images/arrow_right.svg?raw';
import back from '@/assets/images/back.svg?raw';
import chest from '@/assets/images/blind_box/chest.webp';
import crystal from '@/assets/images/blind_box/crystal.webp';
import headline from '@/assets/images/blind_box/headline.webp';
import key from '@/assets/images/blind_box/key.webp';
import avatar from '@/assets/images/mine_profile_avatar.webp';
import { BlindBoxController } from '../controllers/blind_box_controller';
import { showBlindBoxKeys } from '../widgets/blind_box_keys_sheet';
import { BlindBoxNotice } from '../widgets/blind_box_notice';
import { BlindBoxRules } from '../widgets/blind_box_rules';
import { fitting } from '../widgets/fitting';
import css from './blind_box_view.module.css';

export const BlindBoxView = () => (
  <div className={`screen ${css.page}`}>
    <h1 className="visually-hidden">消费开盲盒</h1>
    <ScrollView className="grow melts">
      <div className={css.content}>
        <Hero />
        <button type="button" className={css.back} aria-label="返回" onClick={() => nav.back()}>
          <Icon svg={back} size={22} color="currentColor" />
        </button>
        <img className={css.headline} src={headline} alt="100%中奖" />
        <p className={css.call}>— 单笔消费满10元 瓜分双奖池递涨奖金</p>
        <MainPanel />
        <BlindBoxRules />
      </div>
    </ScrollView>
  </div>
);

/** The decoration at the top of the page: rays of light, with gifts and sparkles at the sides. */
const Hero = () => (
  <div className={css.hero} aria-hidden="true">
    <img src={chest} alt="" />
    <img src={crystal} alt="" />
    <img src={key} alt="" />
    <svg viewBox="0 0 375 306" aria-hidden="true">
      {['', 'translate(294 -40)', 'translate(322 72) scale(.55)', 'translate(78 118) scale(.5)'].map(
        (place) => (
          <path key={place} transform={place} d="M44 118q2 10 12 12q-10 2-12 12q-2-10-12-12q10-2 12-12z" />
        ),
      )}
    </svg>
  </div>
);

const MainPanel = observer(function MainPanel() {
  const box = useController(BlindBoxController);
  const { snapshot, hasPoolData } = box;
  /** "--" until the first data has arrived, as a 0 would look real. */
  const shown = <T,>(value: T) => (hasPoolData ? value : '--');
  const openKeys = () => {
    box.refreshKeys();
    showBlindBoxKeys(box);
  };
  return (
    <section className={css.main}>
      <div className={`num ${css.orb}`}>
        <p>{hasPoolData ? `${snapshot.poolNo}期` : '奖池连接中'}</p>
        <p>总消费订单量</p>
        <b>{shown(snapshot.orderCount)}</b>
        <span>{box.countdownLabel}</span>
      </div>
      <button type="button" className={`reach ${css.won}`} onClick={() => nav.push('/blind-box/records')}>
        中奖记录
        <Icon svg={arrow} size={14} color="currentColor" />
      </button>
      <BlindBoxNotice text={hasPoolData ? noticeOf(snapshot) : '正在获取最新奖池信息…'} />
      <div className={css.pools}>
        <Pool title={`屿坊奖池${giftCrystals}`} pool={hasPoolData ? snapshot.poolA : undefined}>
          <p className={css.last}>
            <img src={avatar} alt="" />
            <span className="cut">{shown(snapshot.lastEffectiveNickname || '暂无消费')}</span>
          </p>
          最后消费ID
        </Pool>
        <Pool title={`普爱奖池${giftCrystals}`} pool={hasPoolData ? snapshot.poolB : undefined}>
          <p
            className={`cut ${css.round}`}
            style={{ fontSize: fitting(shown(snapshot.totalKeyCount), 12, 80, 4.3) }}
          >
            本轮荣钥 {shown(snapshot.totalKeyCount)}
          </p>
          <div className={css.progress}>
            <progress aria-label="普爱奖池进度" max={100} value={snapshot.poolB.capProgress} />
            <img src={chest} alt="" />
          </div>
          <button type="button" className={`reach ${css.keys}`} onClick={openKeys}>
            我的荣钥
            <b style={{ fontSize: fitting(shown(snapshot.userKeyCount), 19, 25) }}>
              {shown(snapshot.userKeyCount)}
            </b>
            <img src={key} alt="" />
            <Icon svg={arrow} size={15} color="currentColor" />
          </button>
        </Pool>
      </div>
      <Status />
    </section>
  );
});

const Pool = ({ title, pool, children }: { title: string; pool?: BlindBoxPool; children: ReactNode }) => (
  <section className={`num ${css.pool}`}>
    <h2>
      <img src={crystal} alt="" />
      {title}
    </h2>
    <p className={css.units} style={{ fontSize: fitting(pool?.totalUnits ?? '--', 24, 126) }}>
      {pool?.totalUnits ?? '--'}
    </p>
    <p className={css.yuan}>¥{pool ? poolYuan(pool) : '--'}</p>
    <div>{children}</div>
  </section>
);

const Status = observer(function Status() {
  const { connectionError, connecting, hasPoolData, connect } = useController(BlindBoxController);
  if (connectionError)
    return (
      <button type="button" className={`reach ${css.status}`} onClick={connect}>
        {connectionError} · 重试
      </button>
    );
  if (connecting) return <p className={css.status}>正在连接实时奖池…</p>;
  return <p className={css.status}>{!hasPoolData && '实时连接已建立，等待奖池数据…'}</p>;
});
