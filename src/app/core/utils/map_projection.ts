export interface MapPoint {
  latitude: number;
  longitude: number;
}

/** In pixels of a map picture. Each is drawn as one CSS pixel. */
export interface Offset {
  x: number;
  y: number;
}

/** The length of the equator in pixels. */
const worldWidth = (zoom: number) => 256 * 2 ** zoom;

function toWorld({ latitude, longitude }: MapPoint, zoom: number): Offset {
  // Keeps away from the poles, which are infinitely far away in this projection.
  const sine = Math.max(-0.9999, Math.min(0.9999, Math.sin((latitude * Math.PI) / 180)));
  const north = Math.log((1 + sine) / (1 - sine)) / (4 * Math.PI);
  return { x: ((longitude + 180) / 360) * worldWidth(zoom), y: (0.5 - north) * worldWidth(zoom) };
}

/** How far `to` lies to the right of `from` and below it. */
export function offsetBetween(from: MapPoint, to: MapPoint, zoom: number): Offset {
  const [start, end] = [toWorld(from, zoom), toWorld(to, zoom)];
  return { x: end.x - start.x, y: end.y - start.y };
}

/** The point at this offset from another one. */
export function pointAt(from: MapPoint, { x, y }: Offset, zoom: number): MapPoint {
  const start = toWorld(from, zoom);
  const north = Math.PI - (2 * Math.PI * (start.y + y)) / worldWidth(zoom);
  return {
    latitude: (Math.atan(Math.sinh(north)) * 180) / Math.PI,
    longitude: ((start.x + x) / worldWidth(zoom)) * 360 - 180,
  };
}

const equator = 40_075_016.686;

export const metresPerPixel = (latitude: number, zoom: number) =>
  (Math.cos((latitude * Math.PI) / 180) * equator) / worldWidth(zoom);
