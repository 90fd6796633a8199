/*
 * Shows the current place on a button and lets a tap replace it. PlaceName derives the label from
 * AppLocationService and follows its changes, while `choosePlace` opens the sheet and passes the
 * choice first to the caller, then to the service. Both also work without the service.
 */
import { observer } from 'mobx-react-lite';
import type { Ref } from 'react';
import { services } from '@/app/core/services';
import { LocationConstants, type LocationInfoModel } from '@/app/data/models/location_info_model';
import { AppLocationService } from '@/app/data/services/app_location_service';
import pin from '@/assets/images/pet/ic_location.svg?raw';
import { showBottomLocation } from './bottom_location';
import { Icon } from './icon';

interface Props {
  className?: string;
  ref?: Ref<HTMLButtonElement>;
  /** Called when the resident has chosen a place. */
  onChosen?: (place: LocationInfoModel) => void;
}

/** Shows the place for which the app selects its content. A tap lets the resident choose another. */
export const PlaceButton = ({ className, ref, onChosen }: Props) => (
  <button
    ref={ref}
    type="button"
    className={`place ${className ?? ''}`}
    onClick={() => choosePlace(onChosen)}
  >
    <Icon svg={pin} />
    <span className="cut">
      <PlaceName />
    </span>
  </button>
);

const PlaceName = observer(function PlaceName() {
  const service = services.maybe(AppLocationService);
  if (!service) return '当前位置';
  // A fresh location stays visible while the phone is being located again.
  if (service.isLocating && !service.hasFreshLocation) return '定位中...';
  if (!service.location) return '选择位置';
  // Checked before the names are read, since 不展示位置 is also stored as a location.
  if (LocationConstants.isNoneLocation(service.location)) return '不展示位置';
  const { poiName, street, district, city } = service.location;
  // Takes the most precise name that isn't blank: with poiName ' ' and a street, the street is
  // shown.
  return [poiName, street, district, city].map((name) => name.trim()).find(Boolean) ?? '当前位置';
});

function choosePlace(onChosen?: Props['onChosen']) {
  const service = services.maybe(AppLocationService);
  showBottomLocation(service?.location, (place) => {
    // Runs before the service is updated, so the callback must use `place`, not the service's
    // location.
    onChosen?.(place);
    service?.updateLocation(place);
  });
}
