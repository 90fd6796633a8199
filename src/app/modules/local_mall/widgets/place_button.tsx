import { observer } from 'mobx-react-lite';
import { Icon } from '@/app/core/widgets/icon';
import { AppLocationService } from '@/app/data/services/app_location_service';
import pin from '@/assets/images/location_simple.svg?raw';

/** Where the resident looks at the moment. */
export const PlaceButton = observer(function PlaceButton({ onTap }: { onTap: () => void }) {
  const { isLocating, hasFreshLocation, currentLocation } = AppLocationService.to;
  const { poiName, district, city } = currentLocation;
  const name = isLocating && !hasFreshLocation ? '定位中...' : poiName || district || city;
  return (
    <button
      type="button"
      className="place reach"
      style={{ maxWidth: 'calc(110 * var(--w))', fontSize: 'var(--t-lead)' }}
      onClick={onTap}
    >
      <Icon svg={pin} color="currentColor" />
      <span className="cut">{name}</span>
    </button>
  );
});
