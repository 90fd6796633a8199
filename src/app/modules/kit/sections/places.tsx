import { useState } from 'react';
import { AmapLocationService } from '@/app/core/libs/amap_location';
import { showBottomLocation } from '@/app/core/widgets/bottom_location';
import { LocationConstants, type LocationInfoModel } from '@/app/data/models/location_info_model';
import css from '../kit_view.module.css';

export const title = '位置';

export default function Places() {
  const [place, setPlace] = useState<LocationInfoModel>();
  const { isNoneLocation, hasRealLocation } = LocationConstants;
  const map = { width: 702, height: 320, zoom: 15, marker: true };
  return (
    <div className={css.stack}>
      <div className={css.flow}>
        <button type="button" className="btn low" onClick={() => showBottomLocation(place, setPlace)}>
          选择位置
        </button>
        <span>{isNoneLocation(place) ? '不展示位置' : place?.fullAddress}</span>
      </div>
      {place && hasRealLocation(place) && (
        <img src={AmapLocationService.staticMapUrl({ ...place, ...map })} alt="地图" width="100%" />
      )}
    </div>
  );
}
