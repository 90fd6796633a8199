import { type Place, places } from '../seeds/places.ts';
import type { World } from '../world.ts';

interface Point {
  latitude: number;
  longitude: number;
}

const home = places[0] as Place;
const degree = 111_320;

export const metresBetween = (a: Point, b: Point): number =>
  degree *
  Math.hypot(a.latitude - b.latitude, (a.longitude - b.longitude) * Math.cos((a.latitude * Math.PI) / 180));

/**
 * Returns how far to move the estate's places for a caller, in degrees, so that the app can be tried in any town. The
 * estate is moved to the first caller who is more than 50 km from all known towns; later callers nearby find it there.
 */
export function estateOffset(world: World, asked: Record<string, unknown>): Point {
  const towns = world.part<Point[]>('towns', () => [home]);
  const [latitude, longitude] = [asked.lat ?? asked.latitude, asked.lon ?? asked.longitude].map(Number);
  const at = latitude && longitude ? { latitude, longitude } : undefined;
  // Calls without a position get the latest town.
  const known = at ? towns.find((one) => metresBetween(at, one) < 50_000) : towns.at(-1);
  const town = known ?? at ?? home;
  if (!known) towns.push(town);
  return { latitude: town.latitude - home.latitude, longitude: town.longitude - home.longitude };
}

export const shift = ({ latitude, longitude }: Point, by: Point): Point => ({
  latitude: Number((latitude + by.latitude).toFixed(6)),
  longitude: Number((longitude + by.longitude).toFixed(6)),
});
export const shiftBack = (point: Point, { latitude, longitude }: Point): Point =>
  shift(point, { latitude: -latitude, longitude: -longitude });
