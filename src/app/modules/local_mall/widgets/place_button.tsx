import { observer } from 'mobx-react-lite';
import { Icon } from '@/app/core/widgets/icon';
import { AppLocationService } from '@/app/data/services/app_location_service';
import arrow from '@/assets/images/arrow_down.svg?raw';
import pin from '@/assets/images/location_simple.svg?raw';

interface Props {
  onTap: () => void;
  /** On a picture: an arrow after the name, no pin before it. */
  over?: boolean;
}

/** Shows the place near which the mall looks for products. */
export const PlaceButton = observer(function PlaceButton({ onTap, over }: Props) {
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
      {!over && <Icon svg={pin} color="currentColor" />}
      <span className="cut">{name || '选择位置'}</span>
      {over && <Icon svg={arrow} color="currentColor" />}
    </button>
  );
});
