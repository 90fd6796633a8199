import { observer } from 'mobx-react-lite';
import { type Close, nav } from '@/app/core/navigation/navigator';
import type { LocationInfoModel } from '@/app/data/models/location_info_model';
import pin from '@/assets/images/location_simple.svg?raw';
import filledPin from '@/assets/images/location_simple_blue.svg?raw';
import css from './bottom_location.module.css';
import { SearchLine } from './element/search_line';
import { Icon } from './icon';
import { PickerPlaceholder, PickerSheet } from './picker_sheet';
import { PlacePicker } from './place_picker';
import { EmptyState, ErrorState } from './states';

/**
 * Lets the resident choose a place or, unless it `isNeeded`, 不展示位置. `onSelected` isn't called when the sheet is closed
 * without a choice.
 */
export async function showBottomLocation(
  location: LocationInfoModel | undefined,
  onSelected: (place: LocationInfoModel) => void,
  { isNeeded = false } = {},
) {
  const picker = new PlacePicker(location, isNeeded);
  const closed = nav.sheet<LocationInfoModel>((close) => <BottomLocation picker={picker} close={close} />);
  picker.onOpen();
  const place = await closed;
  picker.dispose();
  if (place) onSelected(place);
}

interface Props {
  picker: PlacePicker;
  close: Close<LocationInfoModel>;
}

const BottomLocation = observer(function BottomLocation({ picker, close }: Props) {
  const choose = (place: LocationInfoModel) => {
    picker.selected = place;
    close(place);
  };
  const search = (
    <SearchLine controller={picker.keyword} hintText="请搜索关键字" onSearch={picker.search} look="gray" />
  );
  const rows = picker.places.map((place, i) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: places have no ids, and two may be alike
    <PlaceRow key={i} picker={picker} place={place} onTap={() => choose(place)} />
  ));
  if (!picker.isSearching && !picker.phone)
    rows.splice(picker.isNeeded ? 0 : 1, 0, <PhoneRow key="phone" picker={picker} />);
  return (
    <PickerSheet title="所在位置" search={search}>
      {picker.isLoading ? (
        <PickerPlaceholder picture={20} />
      ) : picker.error ? (
        <ErrorState title="搜索失败" reason={picker.error} onRetry={picker.search} />
      ) : rows.length > 0 ? (
        rows
      ) : (
        <EmptyState text="暂无搜索结果" />
      )}
    </PickerSheet>
  );
});

interface RowProps {
  picker: PlacePicker;
  place: LocationInfoModel;
  onTap: () => void;
}

const PlaceRow = observer(function PlaceRow({ picker, place, onTap }: RowProps) {
  const selected = picker.isSelected(place);
  const address = picker.addressOf(place);
  return (
    <button type="button" className={`press ${css.row}`} aria-pressed={selected} onClick={onTap}>
      <Icon svg={selected ? filledPin : pin} />
      <span>
        <b className="cut">{picker.nameOf(place)}</b>
        {address && !place.isUnnamed && <small className="cut-2">{address}</small>}
      </span>
      {selected && (
        <svg className="i" viewBox="0 0 24 24" aria-hidden="true">
          <path
            fill="none"
            stroke="currentColor"
            strokeLinecap="round"
            strokeLinejoin="round"
            strokeWidth="2"
            d="m3.514 11.83l5.657 5.656L20.485 6.172"
          />
        </svg>
      )}
    </button>
  );
});

/** Shown in the list until the phone's location is known. A tap requests it. */
const PhoneRow = observer(function PhoneRow({ picker }: { picker: PlacePicker }) {
  return (
    <button
      type="button"
      className={`press ${css.row}`}
      disabled={picker.isLocating}
      onClick={picker.onLocateTap}
    >
      {picker.isLocating ? <i className="spin" /> : <Icon svg={pin} />}
      <span>
        <b>{picker.isLocating ? '正在获取当前位置' : '获取当前位置'}</b>
      </span>
    </button>
  );
});
