import { useEffect, useRef, useState } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { onReturn } from '@/app/core/navigation/on_return';
import { useController, useEntry } from '@/app/core/navigation/use_controller';
import { unit } from '@/app/core/theme/scaling';
import { Icon } from '@/app/core/widgets/icon';
import { IconGrid } from '@/app/core/widgets/icon_grid';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import arrow from '@/assets/images/arrow_right.svg?raw';
import { MinePageController } from '../controllers/mine_page_controller';
import { menuItems, shortcuts } from '../mine_menu';
import { ProfileHeader } from '../widgets/profile_header';
import { CategoryTabs, LoadMoreFooter, WorksGrid } from '../widgets/works';
import css from './mine_page.module.css';

/** The 我的 tab: the resident's profile, the menu and their works. */
export function MinePage({ active = true }: { active?: boolean }) {
  const entry = useEntry();
  const { refreshData, loadMore, onVisible } = useController(MinePageController);
  const scroller = useRef<HTMLDivElement>(null);
  const hub = useRef<HTMLElement>(null);
  const tabs = useRef<HTMLDivElement>(null);
  /** What is behind the status bar, depending on how far the page has scrolled. */
  const [clock, setClock] = useState<'cover' | 'sky' | 'ground' | 'tabs'>('cover');

  useEffect(() => {
    if (!active) return;
    onVisible();
    // The resident may have followed somebody on the page that has closed.
    return onReturn(entry, onVisible);
  }, [active, entry, onVisible]);

  /** The scroll position from which on the category tabs stay under the status bar. */
  function pinnedFrom() {
    if (!hub.current || !tabs.current) return Number.POSITIVE_INFINITY;
    return (
      hub.current.offsetTop + hub.current.offsetHeight - Number.parseFloat(getComputedStyle(tabs.current).top)
    );
  }

  function scrolled({ scrollTop, scrollHeight, clientHeight }: HTMLElement) {
    if (scrollTop >= pinnedFrom()) setClock('tabs');
    else if (scrollTop <= 0) setClock('cover');
    else setClock(scrollTop < 200 * unit.w ? 'sky' : 'ground');
    if (scrollTop >= scrollHeight - clientHeight - 120 * unit.w) loadMore();
  }

  /** If the works arrive when the end is already in view, no scroll event follows. */
  function worksDrawn() {
    if (scroller.current) scrolled(scroller.current);
  }

  /** Scrolls back to the first row of works, unless the page is still above it. */
  function startCategoryAtTop() {
    const top = pinnedFrom();
    if (scroller.current && scroller.current.scrollTop > top) scroller.current.scrollTop = top;
  }

  return (
    <div className={css.page} data-clock={clock}>
      <ScrollView
        ref={scroller}
        className={css.scroller}
        onScroll={(event) => scrolled(event.currentTarget)}
        onRefresh={refreshData}
      >
        <ProfileHeader />
        <section ref={hub} className={css.hub}>
          <div className={css.shortcuts}>
            {shortcuts.map(({ title, icon, ground, route }) => (
              <button key={title} type="button" className="press" onClick={() => nav.push(route)}>
                <span>
                  <b>{title}</b>
                  去发布
                  <Icon svg={arrow} color="currentColor" />
                </span>
                <i style={{ background: ground }}>
                  <img src={icon} alt="" />
                </i>
              </button>
            ))}
          </div>
          <div className={css.menu}>
            <IconGrid items={menuItems} columns={5} onTap={({ route }) => nav.push(route)} />
          </div>
        </section>
        <div ref={tabs} className={css.tabs}>
          <CategoryTabs onChange={startCategoryAtTop} />
        </div>
        <section className={css.works}>
          <WorksGrid />
          <LoadMoreFooter onDrawn={worksDrawn} />
        </section>
      </ScrollView>
    </div>
  );
}
