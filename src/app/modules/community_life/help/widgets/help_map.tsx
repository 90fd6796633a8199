import { observer } from 'mobx-react-lite';
import { type PointerEvent, useRef } from 'react';
import { type MapPoint, offsetBetween, pointAt } from '@/app/core/utils/map_projection';
import { Icon } from '@/app/core/widgets/icon';
import { MapDot, MapMarker, StaticMap, useSize } from '@/app/core/widgets/map/static_map';
import { type AroundHelpModel, helpKind } from '@/app/data/models/around_help';
import visit from '@/assets/images/help_visit.svg?raw';
import volunteer from '@/assets/images/help_volunteer.svg?raw';
import type { AroundHelpHomeController } from '../controllers/around_help_home_controller';
import css from './help_map.module.css';

const zoom = 15;
const signs = {
  volunteer: <Icon svg={volunteer} />,
  visit: <Icon svg={visit} />,
  urgent: '!',
  help: '?',
  other: '?',
};

/** Offsets in pixels, to the right and down, that spread out up to six requests at the same place. */
const fan = [
  [0, 0],
  [14, 18],
  [18, -16],
  [-18, 14],
  [-14, -18],
  [28, 0],
] as const;

const clamp = (value: number, least: number, most: number) =>
  Math.max(least, Math.min(Math.max(least, most), value));

interface Placed {
  help: AroundHelpModel;
  at: MapPoint;
}

/** Where each request is drawn. Those outside the map are placed at its edge, in their direction. */
export function placeHelps(
  helps: readonly AroundHelpModel[],
  center: MapPoint,
  width: number,
  height: number,
): Placed[] {
  const seen = new Map<string, number>();
  return helps.flatMap((help) => {
    if (!help.point.latitude || !help.point.longitude) return [];
    const place = `${help.latitude},${help.longitude}`;
    const before = seen.get(place) ?? 0;
    seen.set(place, before + 1);
    const [aside = 0, below = 0] = fan[before % fan.length] ?? [];
    const { x, y } = offsetBetween(center, help.point, zoom);
    const down = clamp(y + below, 28 - height / 2, height / 2 - 180);
    // The type filter is in the upper right corner.
    const kinds = down < 190 - height / 2 ? 44 : 0;
    const offset = { x: clamp(x + aside, 20 - width / 2, width / 2 - 118 - kinds), y: down };
    return { help, at: pointAt(center, offset, zoom) };
  });
}

export const HelpMap = observer(function HelpMap({ home }: { home: AroundHelpHomeController }) {
  const box = useRef<HTMLDivElement>(null);
  const size = useSize(box);
  const { mapCenter, mapItems, selectedItem } = home;
  /** Touching the map, but not one of its markers, closes the card of the selected request. */
  const touch = ({ target }: PointerEvent) => {
    if (!(target as Element).closest('button')) home.select();
  };
  return (
    <div ref={box} className={css.map} onPointerDown={touch}>
      <StaticMap center={mapCenter} zoom={zoom} onMove={home.move}>
        <MapMarker>
          <MapDot />
        </MapMarker>
        {placeHelps(mapItems.value ?? [], mapCenter, size.width, size.height).map(({ help, at }) => (
          <MapMarker key={String(help.id)} at={at}>
            <Mark help={help} isOn={help === selectedItem} onTap={() => home.select(help)} />
          </MapMarker>
        ))}
      </StaticMap>
    </div>
  );
});

const Mark = ({ help, isOn, onTap }: { help: AroundHelpModel; isOn: boolean; onTap: () => void }) => {
  const { look, word } = helpKind(help.helpType);
  return (
    <button type="button" className={css.mark} data-kind={look} aria-pressed={isOn} onClick={onTap}>
      <i>{signs[look]}</i>
      <span className="cut">{help.title || word}</span>
    </button>
  );
};
