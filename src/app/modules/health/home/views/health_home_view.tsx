import { observer } from 'mobx-react-lite';
import { type Ref, type RefObject, useEffect, useRef, useState } from 'react';
import { MainTabs } from '@/app/core/navigation/main_tabs';
import { nav } from '@/app/core/navigation/navigator';
import { onReturn } from '@/app/core/navigation/on_return';
import { useController, useEntry } from '@/app/core/navigation/use_controller';
import { BackButton } from '@/app/core/widgets/back_button';
import { FeatureGuideController } from '@/app/core/widgets/feature_guide_controller';
import { Icon } from '@/app/core/widgets/icon';
import { PlaceButton } from '@/app/core/widgets/place_button';
import { showPopupMenu } from '@/app/core/widgets/popup_menu';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { noValue } from '@/app/data/models/health/health_metric_detail_type';
import gift from '@/assets/images/gift.webp';
import illustration from '@/assets/images/health_ai_card_illustration.webp';
import device from '@/assets/images/health_quick_menu_device.svg?raw';
import geofence from '@/assets/images/health_quick_menu_geofence.svg?raw';
import code from '@/assets/images/health_quick_menu_health_code.svg?raw';
import scan from '@/assets/images/health_quick_menu_scan.svg?raw';
import share from '@/assets/images/health_quick_menu_share.svg?raw';
import alert from '@/assets/images/health_warning_icon.svg?raw';
import help from '@/assets/images/ic_peripheral_help_line.svg?raw';
import more from '@/assets/images/pet/ic_more_dots.svg?raw';
import mascot from '@/assets/images/pet.webp';
import { HealthHomeController } from '../controllers/health_home_controller';
import { HealthHomeGuideOverlay } from '../widgets/health_home_guide_overlay';
import { HealthOverview } from '../widgets/health_overview';
import { HealthTools } from '../widgets/health_tools';
import { MemberSelector } from '../widgets/member_selector';
import css from './health_home_view.module.css';

/** The "健康" page: the health data of each family member, and the way to all other health pages. */
export const HealthHomeView = observer(function HealthHomeView({ active = true }: { active?: boolean }) {
  const { onRefresh, onVisible, loadPage, openSelfExam } = useController(HealthHomeController);
  const entry = useEntry();
  const isTab = entry.name === '/main/tab';
  const place = useRef<HTMLButtonElement>(null);
  const warnings = useRef<HTMLButtonElement>(null);
  const check = useRef<HTMLElement>(null);
  const members = useRef<HTMLElement>(null);
  const overview = useRef<HTMLElement>(null);
  const score = useRef<HTMLParagraphElement>(null);
  const actions = useRef<HTMLDivElement>(null);
  const reports = useRef<HTMLElement>(null);
  const [isScrolled, setScrolled] = useState(false);
  const guide = useGuide([place, warnings, check, members, overview, score, actions, reports]);
  useEffect(() => {
    if (!active) return;
    onVisible();
    return onReturn(entry, () => {
      // Somebody may have measured, or joined the family.
      loadPage();
      onVisible();
    });
  }, [active, onVisible, entry, loadPage]);

  return (
    <div className={`air ${css.page}`}>
      <ScrollView
        className={`melts ${css.scroller}`}
        onRefresh={onRefresh}
        onScroll={({ currentTarget }) => setScrolled(currentTarget.scrollTop > 40)}
      >
        <header className={css.header}>
          <div>
            {!isTab && (
              <span className={css.back}>
                <BackButton />
              </span>
            )}
            <PlaceButton ref={place} className={css.place} />
            <MoreButton onGuide={isTab ? guide.start : undefined} />
          </div>
          <img src={mascot} alt="" />
          <Warnings ref={warnings} />
        </header>
        <section ref={check} className={css.check}>
          <img src={illustration} alt="" />
          <p className="grow">
            <b>AI中医检测</b>
            快速检测无需等待
          </p>
          <button type="button" className="reach" onClick={openSelfExam}>
            去检测
          </button>
        </section>
        <MemberSelector ref={members} />
        <HealthOverview ref={overview} score={score} />
        <HealthTools actions={actions} reports={reports} />
      </ScrollView>
      <BlindBox isAside={isScrolled} />
      {isTab && active && <HealthHomeGuideOverlay guide={guide} />}
    </div>
  );
});

const Warnings = observer(function Warnings({ ref }: { ref: Ref<HTMLButtonElement> }) {
  const { warningTotal, onWarningTap } = useController(HealthHomeController);
  return (
    <button ref={ref} type="button" className={`num reach ${css.warnings}`} onClick={onWarningTap}>
      <Icon svg={alert} />
      预警<b>{warningTotal.value ?? noValue}</b>
    </button>
  );
});

/** Moves aside once the page is scrolled down, where it would cover the report buttons. */
const BlindBox = observer(function BlindBox({ isAside }: { isAside: boolean }) {
  const { value, error } = useController(HealthHomeController).blindBox;
  if (!value?.visible || error) return null;
  return (
    <button
      type="button"
      className={css.blindBox}
      aria-label="消费开盲盒"
      data-aside={isAside}
      data-floats
      onClick={() => nav.push('/blind-box')}
    >
      <img src={gift} alt="" />
    </button>
  );
});

function MoreButton({ onGuide }: { onGuide?: () => void }) {
  const home = useController(HealthHomeController);
  const openMenu = () =>
    showPopupMenu([
      ...(onGuide ? [{ icon: help, label: '首页引导', open: onGuide }] : []),
      { icon: code, label: '健康码', open: home.openCode },
      { icon: device, label: '我的设备', open: home.openDevices },
      { icon: geofence, label: '电子围栏', open: home.openGeofence },
      { icon: scan, label: '扫一扫', open: home.openScanner },
      { icon: share, label: '分享', open: home.openShare },
    ]);
  return (
    <button type="button" className={css.more} aria-label="更多" onClick={openMenu}>
      <Icon svg={more} />
    </button>
  );
}

function useGuide(targets: RefObject<HTMLElement | null>[]) {
  const tabs = useEntry().maybe(MainTabs);
  const [guide] = useState(() => {
    const tabArea = tabs?.guideTargets.tabArea ?? { current: null };
    return new FeatureGuideController('health_home_guide_completed_v1', [...targets, tabArea]);
  });
  return guide;
}
