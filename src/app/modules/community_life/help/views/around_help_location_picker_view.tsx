/*
 * Lets the resident pick an address by moving a map, searching, or going to their own position.
 * All three go to one controller, which supplies the map's center and the places listed below it.
 * Tapping a place selects it, and the bottom button then confirms that selection.
 */
import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { Icon } from '@/app/core/widgets/icon';
import { RadioIcon } from '@/app/core/widgets/list_row/radio_icon';
import { MapMarker, MapPin, StaticMap } from '@/app/core/widgets/map/static_map';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { SearchBar } from '@/app/core/widgets/search/search_bar';
import { EmptyState, ErrorState } from '@/app/core/widgets/states';
import aim from '@/assets/images/locate.svg?raw';
import {
  AroundHelpLocationPickerController,
  placeAddress,
  placeName,
} from '../controllers/around_help_location_picker_controller';
import css from './around_help_location_picker_view.module.css';

export const AroundHelpLocationPickerView = observer(function AroundHelpLocationPickerView() {
  const picker = useController(AroundHelpLocationPickerController);
  // A row is marked by comparing objects, not fields, so `selected` must be the very object found
  // in `places`; an equal copy would leave all rows unmarked. Until there is a selection, the
  // confirm button gets no handler. Row keys add the coordinates to the name, since branches of
  // one shop can share a name.
  const { center, places, selected } = picker;
  return (
    <div className={`screen ${css.page}`}>
      <SearchBar
        controller={picker.keyword}
        hint="搜索相关位置"
        title="选择地址"
        onSearch={picker.search}
        text={picker.search.isRunning ? '搜索中' : undefined}
      />
      <div className={css.map}>
        <StaticMap center={center} onMove={picker.lookAt}>
          <MapMarker>
            <MapPin />
          </MapMarker>
        </StaticMap>
        <button type="button" className={`press ${css.mine}`} aria-label="我的位置" onClick={picker.locateMe}>
          <Icon svg={aim} size={22} />
        </button>
      </div>
      <ScrollView className={`grow ${css.places}`}>
        {places.map((place) => (
          <button
            key={`${placeName(place)}${place.longitude},${place.latitude}`}
            type="button"
            className={`row press ${css.place}`}
            aria-pressed={place === selected}
            onClick={() => picker.selectLocation(place)}
          >
            <span className="grow">
              <b className="t cut">{placeName(place)}</b>
              <small className="s">{placeAddress(place)}</small>
            </span>
            <RadioIcon selected={place === selected} />
          </button>
        ))}
        {places.length === 0 && <NoPlaces picker={picker} />}
      </ScrollView>
      <BottomBtn text="确认地址" onTap={selected && picker.confirm} />
    </div>
  );
});

/**
 * Stands in for the list while there are no places. Loading is tested first, so a search in
 * progress shows as such even if an earlier error is still set; the empty text is left for a
 * finished search without error.
 */
const NoPlaces = observer(function NoPlaces({ picker }: { picker: AroundHelpLocationPickerController }) {
  const { isLoading, error, center, lookAt } = picker;
  if (isLoading) return <p className="state">正在获取位置...</p>;
  // Retrying looks at the current center again, which repeats the lookup without the resident
  // having to move the map.
  if (error) return <ErrorState reason={error} onRetry={() => lookAt(center)} />;
  return <EmptyState text="暂无相关位置" />;
});
