const radians = (degrees: number) => (degrees * Math.PI) / 180;

/** How far it is from the resident to the target, as "1.25km". A coordinate of 0 is one that nobody knows. */
export function calculateAroundHelpDistanceText(
  latitude: number,
  longitude: number,
  targetLatitude: number,
  targetLongitude: number,
  { unavailableText = '0km' } = {},
): string {
  if (!latitude || !longitude || !targetLatitude || !targetLongitude) return unavailableText;
  const north = Math.sin(radians(targetLatitude - latitude) / 2) ** 2;
  const east = Math.sin(radians(targetLongitude - longitude) / 2) ** 2;
  const part = north + east * Math.cos(radians(latitude)) * Math.cos(radians(targetLatitude));
  return `${((2 * 6378137 * Math.asin(Math.sqrt(part))) / 1000).toFixed(2)}km`;
}
