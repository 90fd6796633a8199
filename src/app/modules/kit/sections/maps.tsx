import { useState } from 'react';
import { offsetBetween } from '@/app/core/utils/map_projection';
import { copyText, dial, openNavigation } from '@/app/core/utils/outside_apps';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { MapCircle, MapDot, MapMarker, MapPin, StaticMap } from '@/app/core/widgets/map/static_map';
import css from '../kit_view.module.css';

export const title = '地图与外部应用';

const home = { latitude: 37.5133, longitude: 122.1204 };

export default function Maps() {
  const [center, setCenter] = useState(home);
  const [chosen, setChosen] = useState(home);
  const { x, y } = offsetBetween(home, center, 16);
  return (
    <div className={css.stack}>
      <div style={{ height: 320 }}>
        <StaticMap center={center} onMove={setCenter} onTap={setChosen}>
          <MapCircle at={home} radius={100} />
          <MapMarker at={chosen}>
            <MapPin />
          </MapMarker>
          <MapMarker>
            <MapDot />
          </MapMarker>
        </StaticMap>
      </div>
      <output aria-label="地图中心">{`${Math.round(x)},${Math.round(y)}`}</output>
      <div style={{ display: 'flex', gap: 10 }}>
        <PrimaryBtn size="middle" text="打电话" look="line" onTap={() => dial('13800138000')} />
        <PrimaryBtn
          size="middle"
          text="导航"
          look="line"
          onTap={() => openNavigation({ ...center, name: '澄屿花园' })}
        />
        <PrimaryBtn size="middle" text="复制" look="line" onTap={() => copyText('澄屿花园')} />
      </div>
    </div>
  );
}
