import { observer } from 'mobx-react-lite';
import { useCallback, useRef, useState } from 'react';
import { FailureBoundary } from '@/app/core/navigation/failure_boundary';
import { assistantTab, MainTabs, TabContext } from '@/app/core/navigation/main_tabs';
import { useController } from '@/app/core/navigation/use_controller';
import { usePausedAnimations } from '@/app/core/navigation/use_paused_animations';
import { ErrorState } from '@/app/core/widgets/states';
import { MainTabController } from '../controllers/main_tab_controller';
import { mainTabs } from '../main_tabs';
import { BottomTabs } from '../widgets/bottom_tabs';
import { DraggableReleaseButton } from '../widgets/draggable_release_button';
import css from './main_tab_view.module.css';

/** The start page: the pages of the five tabs, with the tab bar and the publish button above them. */
export const MainTabView = observer(function MainTabView() {
  const { currentTab } = useController(MainTabs);
  const { pages } = useController(MainTabController);
  // The tab that was left stays in view, underneath, until the new one is there and has faded in.
  const [{ top, under }, setShown] = useState({ top: currentTab, under: currentTab });
  if (top !== currentTab && pages.has(currentTab)) setShown({ top: currentTab, under: top });
  const phase = (tab: number): FrameProps['phase'] => {
    if (tab === under) return 'shown';
    return tab === top ? 'coming' : 'hidden';
  };
  return (
    <div className={css.shell}>
      {mainTabs.map(({ label }, tab) => (
        <TabPageFrame
          key={label}
          tab={tab}
          phase={phase(tab)}
          onShown={() => setShown({ top, under: top })}
        />
      ))}
      {currentTab !== assistantTab && <DraggableReleaseButton />}
      <BottomTabs />
    </div>
  );
});

interface FrameProps {
  tab: number;
  phase: 'shown' | 'coming' | 'hidden';
  onShown: () => void;
}

const TabPageFrame = observer(function TabPageFrame({ tab, phase, onShown }: FrameProps) {
  const frame = useRef<HTMLElement>(null);
  usePausedAnimations(frame, phase === 'hidden');
  return (
    <section
      ref={frame}
      className={css.page}
      data-phase={phase}
      onAnimationEnd={({ target, currentTarget }) => target === currentTarget && onShown()}
    >
      <FailureBoundary>
        <TabPage tab={tab} />
      </FailureBoundary>
    </section>
  );
});

const TabPage = observer(function TabPage({ tab }: { tab: number }) {
  const tabs = useController(MainTabs);
  const { pages, openPage } = useController(MainTabController);
  const isSelected = useCallback(() => tabs.currentTab === tab, [tabs, tab]);
  const Page = pages.get(tab);
  if (Page === 'failed') return <ErrorState title="页面加载失败" onRetry={() => openPage(tab)} />;
  return (
    Page && (
      <TabContext value={isSelected}>
        <Page active={isSelected()} />
      </TabContext>
    )
  );
});
