/*
 * Shows nearby help requests on a map or as a list, with a button above either for publishing a
 * new one. The outer component obtains the controller and passes that same instance to whichever
 * inner component is on screen, so filters, loaded requests and the selection live outside both
 * and aren't tied to either being mounted. Taps go back through the controller's methods, and the
 * observer wrappers redraw whatever read the changed state. Opening a request and publishing one
 * bypass the controller and use shared functions.
 */
import { reaction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { FilterBar } from '@/app/core/widgets/filter_bar';
import { Icon } from '@/app/core/widgets/icon';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { MapLoading } from '@/app/core/widgets/map/static_map';
import { msgSnackbar } from '@/app/core/widgets/msg_snackbar';
import { NetImage } from '@/app/core/widgets/net_image';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState, ErrorState } from '@/app/core/widgets/states';
import arrow from '@/assets/images/arrow_right.svg?raw';
import plus from '@/assets/images/help_add.svg?raw';
import all from '@/assets/images/help_all.svg?raw';
import rows from '@/assets/images/help_list.svg?raw';
import question from '@/assets/images/help_question.svg?raw';
import volunteer from '@/assets/images/help_volunteer.svg?raw';
import cross from '@/assets/images/icon_white_close.svg?raw';
import pin from '@/assets/images/location_simple.svg?raw';
import { errorTexts } from '../../error_texts';
import {
  AroundHelpHomeController,
  distanceFilters,
  typeFilters,
} from '../controllers/around_help_home_controller';
import { openHelp, openPublish } from '../controllers/open_help';
import { HelpInfo, HelpRow } from '../widgets/help_info';
import { HelpMap } from '../widgets/help_map';
import css from './around_help_home_view.module.css';

export const AroundHelpHomeView = observer(function AroundHelpHomeView() {
  const home = useController(AroundHelpHomeController);
  // The button names the mode it leads to, not the current one: in list mode it shows the pin and
  // "地图", on the map the rows and "列表".
  const other = (
    <button type="button" className={css.turn} onClick={home.switchMode}>
      <Icon svg={home.isList ? pin : rows} size={18} color="currentColor" />
      {home.isList ? '地图' : '列表'}
    </button>
  );
  // Tells the stylesheet what lies beneath the publish button. It counts on the map alone: in list
  // mode `data-on` is 'list' even while an item is still selected.
  const under = home.selectedItem ? 'card' : 'map';
  return (
    <div className="screen">
      <CommonAppBar title="周边求助" actions={other} />
      <div className={css.page}>
        {home.isList ? <List home={home} /> : <OnMap home={home} />}
        <button
          type="button"
          className={css.put}
          data-on={home.isList ? 'list' : under}
          aria-label="发布求助"
          onClick={openPublish}
        >
          <Icon svg={plus} />
        </button>
      </div>
    </div>
  );
});

/**
 * Used by both the map's error page and the list. `title` has to come after the spread, or a title
 * in the shared texts would replace it.
 */
const failed = { ...errorTexts, title: '周边求助加载失败' };
/**
 * Paired with `typeFilters` by index, so the order here must follow the order there. A filter
 * beyond the third falls back to an empty drawing instead of failing.
 */
const icons = [all, volunteer, question];

/**
 * A failed load shows in one of two ways. With markers on the map, the reaction raises a snackbar
 * and the map stays; without them the whole view becomes an error page. The reaction compares
 * results, so it doesn't fire for its first value, nor for the same error text again unless the
 * error was cleared in between. Its disposer is returned to the effect, which ends it on unmount,
 * and the effect stands above the early returns because hooks must run on each render.
 */
const OnMap = observer(function OnMap({ home }: { home: AroundHelpHomeController }) {
  const { mapItems, selectedItem, helpType } = home;
  // The old markers stay, which may be of another kind or place.
  useEffect(
    () =>
      reaction(
        () => Boolean(mapItems.value?.length) && mapItems.error,
        (error) => error && msgSnackbar(error),
      ),
    [mapItems],
  );
  // The error is tested before the missing value; the other way round, a failed first load would
  // keep showing the loading picture with no way to retry. An empty array counts as having nothing
  // to show, so an error after an empty result also lands here.
  if (mapItems.error && !mapItems.value?.length)
    return <ErrorState {...failed} reason={mapItems.error} onRetry={home.loadMap} />;
  // The resident's position isn't known until the first load.
  if (!mapItems.value) return <MapLoading />;
  // The "nothing nearby" text waits for loading to end, so changing the type doesn't declare the
  // area empty before the answer is in. The card's close button calls `select` with no request,
  // through an arrow function that keeps the click event from being passed as one.
  return (
    <>
      <HelpMap home={home} />
      <nav className={css.types}>
        {typeFilters.map(({ label, value }, i) => (
          <button
            key={label}
            type="button"
            aria-pressed={value === helpType}
            data-type={value}
            onClick={() => home.selectType(value)}
          >
            <Icon svg={icons[i] ?? ''} />
            {label}
          </button>
        ))}
      </nav>
      {!mapItems.isLoading && mapItems.value.length === 0 && <p className={css.nothing}>暂无周边求助</p>}
      {selectedItem && (
        <>
          <button type="button" className={`press reach ${css.more}`} onClick={home.switchMode}>
            更多周边求助
            <Icon svg={arrow} size={14} />
          </button>
          <article className={css.card}>
            <button type="button" className={`press ${css.surface}`} onClick={() => openHelp(selectedItem)}>
              <NetImage url={selectedItem.firstPic} width={55} height={55} />
              <HelpInfo help={selectedItem} compact />
            </button>
            <button type="button" className={css.shut} aria-label="关闭" onClick={() => home.select()}>
              <Icon svg={cross} size={18} color="currentColor" />
            </button>
          </article>
        </>
      )}
    </>
  );
});

const List = observer(function List({ home }: { home: AroundHelpHomeController }) {
  // The key joins radius and type with a space so that different pairs can't merge: 1 with 12
  // gives "1 12", 11 with 2 gives "11 2". A new key makes React mount a fresh scroll view, while
  // the filter bar outside it stays mounted.
  return (
    <div className={`screen ${css.list}`}>
      <FilterBar
        filters={[
          { name: '距离', options: distanceFilters, chosen: home.radius, onChoose: home.selectDistance },
          { name: '分类', options: typeFilters, chosen: home.helpType, onChoose: home.selectType },
        ]}
      />
      {/* Another filter shows its list from the top, where the nearest requests are. */}
      <ScrollView
        key={`${home.radius} ${home.helpType}`}
        className={`grow ${css.rows}`}
        onRefresh={home.refreshCurrentMode}
      >
        <InfiniteList
          list={home.listItems}
          columns={1}
          gap={0}
          errorTexts={failed}
          itemBuilder={(help) => <HelpRow help={help} onTap={() => openHelp(help)} flat />}
          empty={<EmptyState text="暂无周边求助" />}
        />
      </ScrollView>
    </div>
  );
});
