import { angleBetween } from './common';

/** The distance from the resident to the target, as "1.25km". A coordinate of 0 means that the place is unknown. */
export function calculateAroundHelpDistanceText(
  latitude: number,
  longitude: number,
  targetLatitude: number,
  targetLongitude: number,
  { unavailableText = '0km' } = {},
): string {
  if (!latitude || !longitude || !targetLatitude || !targetLongitude) return unavailableText;
  const angle = angleBetween(latitude, longitude, targetLatitude, targetLongitude);
  return `${((angle * 6_378_137) / 1000).toFixed(2)}km`;
}
