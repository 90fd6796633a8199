/*
 * Shows one place, given by the page's arguments, on a map and hands it to an outside map app for
 * directions. The coordinates are also turned into an address by the location service, with the
 * address from the arguments as a fallback.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { AmapLocationService, coordinateText } from '@/app/core/libs/amap_location';
import { useEntry } from '@/app/core/navigation/use_controller';
import { asMap } from '@/app/core/utils/json_value';
import { openOnMap } from '@/app/core/utils/outside_apps';
import { textRule } from '@/app/core/utils/readers';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Icon } from '@/app/core/widgets/icon';
import { MapMarker, MapPin, StaticMap } from '@/app/core/widgets/map/static_map';
import near from '@/assets/images/help_near.svg?raw';
import css from './around_help_location_view.module.css';

const text = textRule();

/** Where a request takes place, and the way there. */
export const AroundHelpLocationView = observer(function AroundHelpLocationView() {
  const args = asMap(useEntry().args);
  // Missing or unreadable coordinates become 0, because `Number` gives NaN for text such as "abc"
  // and `|| 0` replaces it. Below, a 0 in either one means that the place is unknown, and no
  // address is looked up.
  const point = {
    latitude: Number(text('lat', 'latitude')(args)) || 0,
    longitude: Number(text('lon', 'longitude')(args)) || 0,
  };
  const { latitude, longitude } = point;
  const name = text('name')(args);
  // Has three states: undefined while there is no answer, '' when the answer held no address, and
  // otherwise the address.
  const [found, setFound] = useState<string>();
  // Depends on the two numbers and not on `point`, which is a new object on each render and would
  // start another lookup every time.
  useEffect(() => {
    if (!latitude || !longitude) return;
    AmapLocationService.reverseGeocode(coordinateText({ latitude, longitude })).then(({ pois }) =>
      setFound(pois?.address ?? ''),
    );
  }, [latitude, longitude]);
  const isLooking = found === undefined && latitude !== 0 && longitude !== 0;
  // Uses `||` so that '' falls back as well as undefined. If the service answers without an
  // address, `isLooking` turns false and the text from the arguments appears.
  const address = found || text('address', 'name')(args);
  return (
    <div className="screen">
      <CommonAppBar title="位置" />
      <div className={css.map}>
        <StaticMap center={point}>
          <MapMarker at={point}>
            <MapPin />
          </MapMarker>
        </StaticMap>
      </div>
      <footer className={css.foot}>
        <div className="grow">
          {/* Not cut off: the door number is at its end, and the map service's address below has none. */}
          <b>{name || '周边求助位置'}</b>
          <p className="cut-2">{isLooking ? '正在解析位置...' : address}</p>
        </div>
        <button type="button" onClick={() => openOnMap({ ...point, name: name || address })}>
          <Icon svg={near} size={24} />
          导航
        </button>
      </footer>
    </div>
  );
});
